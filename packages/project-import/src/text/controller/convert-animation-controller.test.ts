/*
 * Checks how a controller's stored keys become phase animations, and which faults cost one track
 * or the whole phase. `track` builds stored tracks and `convert` wraps them for one phase, with a
 * clip of 4 s resting at x 100 and y 50. Findings are reduced to their reason where they have one,
 * else to their code.
 */
import { TICKS_PER_SECOND as SECOND } from '@kavrix/editor-document'
import { describe, expect, it } from 'vitest'

import type { ImportIssue } from '../../issues/index.ts'
import { convertAnimationController } from './index.ts'

/**
 * Values pair with `times` by index, and `key` is spread into each key, for example to give it an
 * easing.
 */
const track = (property: string, values: unknown[], key: object = {}, times = [0, 1]) => ({
  property,
  keyframes: values.map((value, index) => ({ time: times[index], value, ...key })),
})
/**
 * The clip rests at x 100, so the stored 100 and 200 become poses at x 0 and x 100.
 */
const slide = track('positionX', [100, 200], { easing: 'cubicOut' })
const cubicOut = { curve: 'power', power: 2, direction: 'out' }

type Setting = {
  data?: object
  controller?: object
  rotation?: number
  opacity?: number
  text?: boolean
  keyed?: string
}

/**
 * Entry and exit get a window of 0.5 s. A loop gets no duration of its own, so its window comes
 * from the 4 s clip.
 */
function convert(phase: 'In' | 'Out' | 'Loop', tracks: object[], setting: Setting = {}) {
  const { data, controller, rotation, opacity = 1, text, keyed } = setting
  const issues: ImportIssue[] = []
  const animations = convertAnimationController(
    {
      [`animationData${phase}`]: { propertyAnimations: tracks, ...data },
      ...(phase !== 'Loop' && { [`animation${phase}Duration`]: 0.5 }),
      ...controller,
    },
    { position: [100, 50], rotation },
    (issue) => issues.push(issue),
    { tracks: [{ property: keyed, keyframes: [{}] }] },
    { durationTicks: 4 * SECOND, opacity, text },
  )
  return { animations, issues, found: issues.map(({ code, details }) => details?.reason ?? code) }
}

describe('an animation controller', () => {
  it('stretches its keys over the window, the curve leaving a step on entry and arriving on exit', () => {
    const steps = (first: unknown, last: unknown, ticks: number) => [
      { atTicks: 0, pose: { x: 0 }, easing: first },
      { atTicks: ticks, pose: { x: 100 }, easing: last },
    ]
    expect(convert('In', [slide]).animations).toEqual([
      { phase: 'in', durationTicks: SECOND / 2, steps: steps(cubicOut, 'linear', SECOND / 2) },
    ])
    // On exit the same curve sits on the second step, since there it belongs to the step it
    // arrives at.
    expect(convert('Out', [slide]).animations[0]!.steps).toEqual(
      steps('linear', cubicOut, SECOND / 2),
    )
    // The 4 s clip less 1 s of entry leaves 3 s, and two passes give 1.5 s each.
    const twice = {
      data: { outOutOfRange: 'loop' },
      controller: { animationLoopCount: 2, animationInDuration: 1 },
    }
    expect(convert('Loop', [slide], twice).animations).toEqual([
      {
        phase: 'loop',
        periodTicks: 1.5 * SECOND,
        mirror: false,
        steps: steps('linear', cubicOut, 1.5 * SECOND),
      },
    ])
  })

  // A full turn, or an angle within floating-point noise of zero, counts as upright, so the text
  // is not reported as rotated.
  it.each([2 * Math.PI, 1e-16])('moves a text turned by %d like an upright one', (rotation) => {
    const slides = [track('localPositionY', [50, 80])]
    expect(convert('In', slides, { rotation, text: true })).toMatchObject({
      animations: [{ steps: [{}, { pose: { y: 30 } }] }],
      found: [],
    })
  })

  it('joins tracks into poses relative to the resting clip, holding those that extend', () => {
    const turn = { ...track('rotation', [Math.PI, Math.PI / 2]), outOutOfRange: 'extend' }
    const fade = { ...track('alpha', [0, 1], {}, [1, 2]), inOutOfRange: 'extend' }
    const { animations, found } = convert('In', [turn, fade], {
      rotation: Math.PI / 2,
      keyed: 'rotation',
    })
    // The tracks meet at times 0, 1 and 2. At 0 the fade is held at its first key; at 1 the turn
    // has reached its resting angle and adds nothing; at 2 both are at rest, so x: 0 fills the
    // empty pose.
    expect(animations[0]!.steps.map(({ pose }) => pose)).toEqual([
      { rotation: 90, opacity: 0 },
      { opacity: 0 },
      { x: 0 },
    ])
    // A rotation that is also keyed elsewhere adds a finding but does not cost the track.
    expect(found).toEqual(['stateful-mixed-property-motion'])
  })

  it.each<[string, object, Setting?]>([
    ['generic-viewport-animation', track('cropLeft', [0, 1])],
    ['invalid-generic-animation', track('toString', [0, 1])],
    ['invalid-generic-animation', track('alpha', [0, 1], { easing: 'constructorIn' })],
    ['literal-value', track('alpha', ['a', 1])],
    ['relative-space', track('alpha', [0, 1], { space: 2 })],
    ['exponential-easing', track('alpha', [0, 1], { easing: 'exponentialOut' })],
    ['opacity-multiplier', track('alpha', [0, 1]), { opacity: 0.5 }],
    ['local-position-rotated', track('localPositionY', [0, 1]), { rotation: 0.1 }],
    ['text-rotated', slide, { rotation: 0.1, text: true }],
  ])('loses only the track for %s', (finding, faulty, setting) => {
    // The sound scaleX track comes first, so the omitted one must be reported with index 1.
    const { animations, issues, found } = convert('In', [track('scaleX', [2, 1]), faulty], setting)
    expect(animations[0]!.steps[0]!.pose).toEqual({ scaleX: 2 })
    expect(found).toEqual([finding])
    expect(issues[0]).toMatchObject({
      path: 'animationDataIn.propertyAnimations[1]',
      message: expect.stringMatching(/; track omitted$/),
    })
  })

  // In the first `tracks-differ` case a key at 0.5 falls between the keys of `slide`; in the
  // second the curves differ. For `invalid-steps`, the key at 1e-12 rounds to the same tick as the
  // first one, and 4 s over 11 passes is no whole number of ticks.
  it.each<[string, 'In' | 'Loop', object[], Setting?]>([
    ['single-key', 'In', [track('alpha', [0, 1], {}, [1, 1])]],
    ['tracks-differ', 'In', [slide, track('positionY', [0, 1], { easing: 'cubicOut' }, [0, 0.5])]],
    ['tracks-differ', 'In', [slide, track('positionY', [0, 1])]],
    ['out-of-range', 'In', [slide, track('positionY', [0, 1], {}, [1, 2])]],
    ['hold-after-window', 'In', [slide], { data: { outOutOfRange: 'extend' } }],
    ['loop-offset', 'Loop', [slide], { data: { offset: 0.5 } }],
    ['loop-once', 'Loop', [slide], { controller: { animationLoopCount: 3 } }],
    ['invalid-steps', 'In', [track('scaleX', [1, 2, 3], {}, [0, 1e-12, 1])]],
    [
      'invalid-steps',
      'Loop',
      [slide],
      { data: { outOutOfRange: 'loop' }, controller: { animationLoopCount: 11 } },
    ],
  ])('loses the phase for %s', (reason, phase, tracks, setting) => {
    expect(convert(phase, tracks, setting)).toMatchObject({
      animations: [],
      issues: [{ path: `animationData${phase}` }],
      found: [reason],
    })
  })
})
