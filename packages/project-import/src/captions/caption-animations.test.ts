/*
 * Checks how a saved caption configuration turns into animations, mostly through two helpers that
 * also demand that no issue was raised. The cases cover the names on offer, the timing of entries,
 * the tuning of loops and the reports for bad input. Times are in ticks, of which a second has
 * 705,600,000.
 */
import { TICKS_PER_SECOND as SECOND } from '@kavrix/editor-document'
import { describe, expect, it } from 'vitest'

import { CAPTION_ENTRY_NAMES, CAPTION_LOOP_NAMES } from '../format/index.ts'
import { legacyLoopPresets } from '../text/index.ts'
import { convertCaptionAnimations } from './index.ts'

/**
 * Gives undefined if the conversion made no animation yet found no fault, which is how a wave
 * without height shows.
 */
function only(config: object) {
  const { animations, issues } = convertCaptionAnimations(config, 'config')
  expect(issues).toEqual([])
  return animations[0]
}

const loop = (loopAnimation: string, loopAnimationParams?: object) =>
  only({ loopAnimation, loopAnimationParams })

describe('caption animations', () => {
  it('exist for every name that the older editor offered', () => {
    for (const name of CAPTION_ENTRY_NAMES.filter((listed) => listed !== 'none')) {
      expect(only({ lineAnimation: name })).toMatchObject({
        phase: 'in',
        trigger: 'line',
        presetId: name,
      })
    }
    // The wave is left out because it runs on the clock of the line rather than of the span; it
    // has its own test below.
    for (const name of CAPTION_LOOP_NAMES.filter((listed) => !['none', 'wave'].includes(listed))) {
      expect(loop(name)).toMatchObject({
        phase: 'loop',
        mirror: true,
        clock: 'span',
        presetId: name,
      })
    }
  })

  // An entry of 0.15 s is 105,840,000 ticks, and the second step of pop stands at 0.55 of it,
  // 58,212,000. A reveal has no length whatever duration is saved, and textSlideUp keeps its own
  // second instead of the saved two.
  it.each([
    [{ wordAnimation: 'pop' }, 105_840_000, [0, 58_212_000]],
    [{ wordAnimation: 'pop', wordAnimationDuration: 0 }, 0, [0]],
    [{ lineAnimation: 'floatDown' }, 141_120_000, [0, 84_672_000]],
    [{ wordAnimation: 'reveal', wordAnimationDuration: 2 }, 0, [0]],
    [{ wordAnimation: 'textSlideUp', wordAnimationDuration: 2 }, SECOND, [0, 211_680_000]],
  ])('time the entry %j', (config, durationTicks, times) => {
    expect(only(config)).toMatchObject({
      durationTicks,
      steps: times.map((atTicks) => ({ atTicks })),
    })
  })

  it('send a wave along the line unless it has no height', () => {
    expect(loop('wave')).toMatchObject({
      periodTicks: 1.6 * SECOND,
      clock: 'line',
      steps: [{ pose: { y: -14 } }],
      split: { by: 'char', stagger: { loopOffset: { periods: -0.1, per: 'em' } } },
    })
    expect(only({ loopAnimation: 'wave', loopAnimationAmplitude: 0 })).toBeUndefined()
  })

  it('tune a copy of a loop within its ranges, keeping its direction', () => {
    // A travel of 300 is held at 200, and the blur does not reach the pose.
    expect(loop('charBounce', { travel: 300, blur: 5 })!.steps[0]!.pose).toEqual({
      y: 200,
      charRange: 'full',
    })
    // The saved travel is a plain size; the preset's upward direction supplies the minus sign.
    expect(loop('softBounce', { travel: 30 })!.steps[0]!.pose.y).toBe(-30)
    expect(
      loop('jitter', { rotationMin: -10, period: 0.1, wiggleSpeed: 4, stagger: 'x' }),
    ).toMatchObject({
      periodTicks: 141_120_000,
      steps: [{ pose: { rotation: expect.closeTo(-30) } }],
      split: {
        extraSelectors: [
          { minAmount: -100, maxAmount: expect.closeTo(58.48), wigglesPerSecond: 4 },
        ],
        stagger: { loopOffset: { periods: 1 } },
      },
    })
    // Runs after the tuned jitter above on purpose: had that call changed the shared preset, its
    // period and amounts would show up here.
    expect(loop('jitter')).toMatchObject({
      periodTicks: 3 * SECOND,
      split: { extraSelectors: [{ maxAmount: 100 }] },
    })
  })

  it('leave a loop as it is for the defaults of its parameters', () => {
    // Scaling a preset by its own defaults can leave tiny floating-point differences, so both
    // sides are compared at nine decimals.
    const rounded = (value: unknown): object =>
      JSON.parse(
        JSON.stringify(value, (_, part: unknown) =>
          typeof part === 'number' ? Number(part.toFixed(9)) : part,
        ),
      )
    for (const [name, { specs }] of legacyLoopPresets.loops) {
      const defaults = Object.fromEntries(specs.map((spec) => [spec.name, spec.default]))
      const tuned = loop(String(name), defaults)
      expect(rounded(tuned), String(name)).toMatchObject(rounded(loop(String(name))))
    }
  })

  it('report what they cannot make', () => {
    // Names such as toString and constructor exist on every plain object, so a careless lookup
    // would find them. They must count as unknown, while a known name with a negative length is
    // invalid instead.
    const config = {
      wordAnimation: 'toString',
      lineAnimation: 'pop',
      lineAnimationDuration: -1,
      loopAnimation: 'constructor',
    }
    expect(convertCaptionAnimations(config, 'config')).toMatchObject({
      animations: [],
      issues: [
        { path: 'config.wordAnimation', message: 'Unknown caption entry animation toString' },
        { path: 'config.lineAnimation', code: 'invalid-caption-animation' },
        { path: 'config.loopAnimation', message: 'Unknown caption loop animation constructor' },
      ],
    })
  })
})
