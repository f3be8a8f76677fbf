/*
 * Pins down how stored eases, tweens and animators turn into editor animations. Tweens go through
 * a local `convert`, which fills in the required fields and reduces issues to short strings, while
 * animator cases are spread over a shared stored record. A faulty tween gives issues and no
 * animations, but a faulty animator or ease name throws. Expected times are in ticks, where 0.5 s
 * is 352,800,000.
 */
import { ScheduledTextAnimation, TICKS_PER_SECOND as SECOND } from '@kavrix/editor-document'
import { describe, expect, it } from 'vitest'

import { convertLegacyTextAnimation, convertTextAnimator, convertTextEasing } from './index.ts'

describe('a stored ease', () => {
  const handles = { handleOut: { time: 0.1, value: 0.2 }, handleIn: { time: 0.3, value: 0.4 } }

  // The handles are passed in each case, and a recognised name wins over them.
  it.each([
    ['Linear.easeNone', 'linear'],
    ['power2.out', { curve: 'power', power: 2, direction: 'out' }],
    ['back.inOut(-2.5)', { curve: 'back', direction: 'inOut', overshoot: -2.5 }],
    ['back.in', { curve: 'back', direction: 'in', overshoot: 1.70158 }],
    [
      'elastic.out( 1.2 , 0.5 )',
      { curve: 'elastic', direction: 'out', amplitude: 1.2, period: 0.5 },
    ],
    ['elastic.inOut', { curve: 'elastic', direction: 'inOut', amplitude: 1, period: 0.45 }],
    ['', { bezier: [0.1, 0.2, 0.3, 0.4] }],
  ])('named "%s" beside handles', (name, easing) => {
    expect(convertTextEasing(handles, name)).toEqual(easing)
  })

  // A power past 4, an argument on a curve that takes none, a missing argument and an inherited
  // object key must all fail and not fall back to a linear ease.
  it.each(['power5.out', 'sine.out(2)', 'back.out()', 'elastic.out(1)', 'constructor.in'])(
    'named %s is unknown',
    (name) => {
      expect(() => convertTextEasing(undefined, name)).toThrow(`Unknown text easing ${name}`)
    },
  )
})

describe('a tween', () => {
  const convert = (fields: object) => {
    const stored = {
      container: 'words',
      duration: 0.5,
      stagger: 0.1,
      in: true,
      out: true,
      ...fields,
    }
    const { animations, issues } = convertLegacyTextAnimation(stored)
    // Parsing with the schema makes a case fail if the converter returns something the editor
    // model would refuse.
    return {
      animations: animations.map((animation) => ScheduledTextAnimation.parse(animation)),
      found: issues.map(({ code, path }) => `${code} ${path}`),
    }
  }
  // The earliest start of an exit: the 0.5 s of the entry plus 0.1 s per gap between words.
  const floor = { edge: 'start', offsetTicks: 352_800_000, perGapTicks: 70_560_000 }

  it('comes from its pose, and leaves to it no sooner than it has come', () => {
    const [entry, exit] = convert({
      id: 'fade',
      alpha: 0,
      scale: 2,
      scaleY: 3,
      reverse: true,
    }).animations
    // `scale` fills the axis that has no value of its own, so scale 2 with scaleY 3 gives 2 and 3.
    // A tween without an ease gets a curve of power 1.
    const step = {
      pose: { opacity: 0, scaleX: 2, scaleY: 3 },
      easing: { curve: 'power', power: 1, direction: 'out' },
    }
    expect(entry).toMatchObject({
      presetId: 'fade',
      durationTicks: 352_800_000,
      split: { by: 'word', stagger: { reverse: false } },
      schedule: { edge: 'start', offsetTicks: 0, eachTicks: 70_560_000 },
      steps: [{ atTicks: 0, ...step }],
    })
    // `reverse` turns the order of the exit and leaves that of the entry alone. The pose is
    // reached at 0.5 s, the end of the exit.
    expect(exit).toMatchObject({
      split: { stagger: { reverse: true } },
      schedule: { edge: 'end', offsetTicks: -493_920_000, perGapTicks: -70_560_000, floor },
      steps: [{ atTicks: 352_800_000, ...step }],
    })
    // With `outDelay` the exit counts from the start edge: 0.5 s of entry plus 1 s of delay is
    // 1,058,400,000 ticks.
    expect(convert({ alpha: 0, outDelay: 1 }).animations[1]!.schedule).toMatchObject({
      ...floor,
      offsetTicks: 1_058_400_000,
    })
  })

  it('spreads letters, and only letters', () => {
    const spacing = { letterSpacing: 20, stagger: -0.05, duration: 0 }
    expect(convert(spacing).animations).toEqual([])
    // For a stagger of -0.05 s, `eachTicks` is 0 and the two triangle terms carry plus and minus
    // 35,280,000 ticks. The zero duration becomes one second on entry; the exit lasts 1.01 s, with
    // steps at 1 s and 1.01 s.
    expect(convert({ ...spacing, container: 'chars' }).animations).toMatchObject([
      {
        coordinates: 'relative',
        durationTicks: SECOND,
        schedule: { eachTicks: 0, gapTriangleTicks: 35_280_000, indexTriangleTicks: -35_280_000 },
        steps: [{ atTicks: 0, pose: { x: 0 }, indexPose: { x: 20 }, easing: 'linear' }],
      },
      { durationTicks: 712_656_000, steps: [{ atTicks: SECOND }, { atTicks: 712_656_000 }] },
    ])
  })

  it('loses both where spacing and x collide', () => {
    // Letter spacing is expressed through x, as the case above shows, so an x of the tween's own
    // clashes with it. Both are dropped, and y still plays.
    const { animations, found } = convert({
      container: 'chars',
      letterSpacing: 20,
      x: 5,
      y: 6,
      out: false,
    })
    expect(animations.map(({ steps }) => steps[0]!.pose)).toEqual([{ y: 6 }])
    expect(found).toEqual(['legacy-text-spacing-collision x'])
  })

  // A random order matters only if a phase would play, so the case with both flags off finds
  // nothing. The last case must list its faults in the order in which the checks run.
  it.each([
    [{ randomize: true }, ['legacy-text-unseeded-random-order randomize']],
    [{ randomize: true, in: false, out: false }, []],
    [{ ease: 'swing' }, ['unknown-easing ease']],
    [{ tint: 1 }, ['unknown-text-field tint']],
    [
      { x: '1', in: 1, container: 'toString', duration: -1 },
      ['x', 'in', 'container', 'duration'].map((path) => `invalid-legacy-text-animation ${path}`),
    ],
  ])('with %j does not play', (fields, found) => {
    expect(convert({ alpha: 0, ...fields })).toEqual({ animations: [], found })
  })
})

describe('an animator', () => {
  // No stagger is given, so cases that do not set one rely on the default of 0.5.
  const stored = {
    phase: 'in',
    duration: 1,
    selector: { basedOn: 'chars' },
    properties: { y: 50, opacity: 0 },
  }
  const whole = { selector: { basedOn: 'all' } }

  it('takes the defaults of the older editor, and the pivot and preset of its clip', () => {
    const clip = {
      anchorGrouping: 'line',
      groupingAlignment: [1, 2],
      sourcePresetIds: { in: 'rise' },
    }
    // `charRange` alone moves nothing, so the pose gains x: 0.
    expect(convertTextAnimator({ ...stored, properties: { charRange: 'full' } }, clip)).toEqual({
      kind: 'timed',
      phase: 'in',
      presetId: 'rise',
      durationTicks: SECOND,
      delayTicks: 0,
      steps: [{ atTicks: 0, pose: { charRange: 'full', x: 0 }, easing: 'linear' }],
      split: {
        by: 'char',
        selector: {
          start: 0,
          end: 100,
          offset: 0,
          amount: 100,
          feather: 25,
          easeLow: 0,
          easeHigh: 100,
          mode: 'add',
          shape: 'smooth',
          order: 'forward',
        },
        stagger: { amount: 0.5, easing: 'linear', reverse: false },
        pivot: 'line',
        pivotNudge: [1, 2],
      },
    })
    // A grouping on the animator itself replaces that of the clip, and the clip's nudge goes with
    // it.
    const { split } = convertTextAnimator({ ...stored, anchorGrouping: 'character' }, clip)
    expect(split).toMatchObject({ pivot: 'self', pivotNudge: undefined })
  })

  // A mirrored loop of 2 s peaks halfway, at 1 s. A whole text with stagger 0.25 has 0.75 s of
  // moving time, so its exit has steps at 0.25 s and 1 s; with stagger 1 no moving time is left
  // and a single step stays at the end.
  it.each([
    [{ phase: 'out' }, [1]],
    [{ phase: 'loop', duration: 2 }, [1]],
    [{ phase: 'loop', duration: 2, loopMirror: false }, [2]],
    [{ ...whole, stagger: 0 }, [0]],
    [{ ...whole, phase: 'out', stagger: 0.25 }, [0.25, 1]],
    [{ ...whole, phase: 'out', stagger: 1 }, [1]],
  ])('with %j has steps at %j s', (fields, seconds) => {
    const { steps } = convertTextAnimator({ ...stored, ...fields })
    expect(steps.map(({ atTicks }) => atTicks / SECOND)).toEqual(seconds)
  })

  it('of a whole text rests once its share of the time is over', () => {
    expect(convertTextAnimator({ ...stored, ...whole }).steps[1]).toEqual({
      atTicks: SECOND / 2,
      pose: { y: 0, opacity: 1 },
      easing: 'linear',
    })
    // An entry with stagger 1 has no time left to move in, so it comes out disabled.
    expect(convertTextAnimator({ ...stored, ...whole, stagger: 1 }).disabled).toBe(true)
  })

  it.each([
    [{ a: 1, b: 2 }, 'Unrecognized text animator fields: a, b'],
    [
      { selectors: [{ kind: 'wiggly', basedOn: 'chars' }] },
      'Unrecognized extra selector fields: basedOn',
    ],
    [
      { selectors: [{ basedOn: 'words' }] },
      'Extra selector splits by words while the animator splits by chars',
    ],
    [{ selector: { basedOn: 'all', shape: 'triangle' } }, 'has no decided shape'],
    [{ selector: { basedOn: 'all', end: 40 } }, 'has no decided shape'],
    [{ properties: { fillColor: 'nope' } }, 'Invalid text color nope'],
    [{ phase: 'constructor' }, 'phase'],
  ])('with %j is refused', (fields, message) => {
    // A string given to toThrow matches part of the message, so the cases list fragments.
    expect(() => convertTextAnimator({ ...stored, ...fields })).toThrow(message)
  })
})
