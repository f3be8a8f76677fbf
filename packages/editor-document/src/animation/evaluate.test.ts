/*
 * Pins the numbers of the animation evaluators with linear steps on items that are mostly four
 * seconds long. Windows are worked out first, then single phases, then the split, stagger and
 * selectors that spread a phase over elements, and finally progress keys, backgrounds and
 * scheduled animations. A weight of 1 means that the pose applies in full and 0 that the element
 * is at rest, so an in phase runs from 1 to 0 and an out phase from 0 to 1. Times are written as
 * multiples of `S`, one second in ticks.
 */
import { describe, expect, test } from 'vitest'

import { WHOLE_RANGE } from '../test-projects.ts'
import { TICKS_PER_SECOND } from '../time.ts'
import {
  animationProgressKey,
  animationWindows,
  evaluateBackgroundAnimation,
  evaluateScheduledAnimations,
  evaluateTextAnimator,
  type PhaseMotion,
  type Pose,
  rangeSelectorAmount,
  type RangeSelector,
  type ScheduledTextAnimation,
  seededShuffle,
  type TextSplit,
  wigglySelectorAmount,
} from './index.ts'

const S = TICKS_PER_SECOND
const step = (atTicks: number, pose: Pose) => ({ atTicks, pose, easing: 'linear' as const })
/**
 * The tracks of selectors run on `contentTicks`, which here equals the elapsed time, so their
 * keyframes can be read on the same clock as the phase.
 */
const at = (elapsedTicks: number, durationTicks = 4 * S) => ({
  elapsedTicks,
  durationTicks,
  contentTicks: elapsedTicks,
})

/**
 * A single step stands for one end of the move and rest is the other: a step at 0 is left behind
 * during the in phase, while a step at `S` is approached during the out phase.
 */
const slideIn = { phase: 'in', durationTicks: S, steps: [step(0, { x: 100 })] } as const
const slideOut = { phase: 'out', durationTicks: S, steps: [step(S, { x: 100 })] } as const
/**
 * Without `as const` the phase widens to a plain string, which is why uses of `spin` cast it or
 * set `phase` again.
 */
const spin = { phase: 'loop', periodTicks: S, mirror: false, steps: [step(S, { rotation: 360 })] }

/**
 * With a stagger amount of 0 all words move together over the whole range. Both arguments are
 * spread last, so a test names just what it changes, and the cast is needed because `object` hides
 * the types of those fields.
 */
function byWord(fields: object = {}, stagger: object = {}): TextSplit {
  return {
    by: 'word',
    selector: WHOLE_RANGE,
    stagger: { amount: 0, easing: 'linear', reverse: false, ...stagger },
    pivot: 'self',
    ...fields,
  } as TextSplit
}

test('phases that do not fit an item are squeezed, and leave no room for loops', () => {
  const phases = [slideIn, slideOut, spin] as PhaseMotion[]
  // Two phases of one second just fit into two. In a single second they want twice the room, so
  // the scale is 1 / 2 and both meet at `S / 2`, leaving an empty window between them.
  expect(animationWindows(phases, 2 * S)).toEqual({ inEnd: S, outStart: S, scale: 1 })
  expect(animationWindows(phases, S)).toEqual({ inEnd: S / 2, outStart: S / 2, scale: 0.5 })
  const windows = animationWindows(phases, 3 * S)
  const loop = (ticks: number) =>
    evaluateTextAnimator(spin as PhaseMotion, at(ticks, 3 * S), undefined, windows)
  // In three seconds the loop owns the time from `S` up to but not including 2 * `S`: the tick
  // where the in phase ends belongs to it, the tick where the out phase starts does not.
  expect([S - 1, S, 2 * S].map((ticks) => loop(ticks) !== undefined)).toEqual([false, true, false])
})

describe('a phase', () => {
  // On four seconds the in phase ends at `S` and the out phase starts at 3 * `S`, so 3.75 * `S` is
  // three quarters through the latter. With several steps the pose itself is interpolated at full
  // weight, and an opacity missing from the first step counts as 1: half way to 0.5 gives 0.75.
  // The mirrored loop reaches its step at half its period, where it turns back.
  test.each<[string, PhaseMotion, number, object | undefined]>([
    ['fades out of its one step', slideIn, 0, { pose: { x: 100 }, weight: 1 }],
    ['is half way at half time', slideIn, S / 2, { pose: { x: 100 }, weight: 0.5 }],
    ['ends with the in window', slideIn, S + 1, undefined],
    ['fades into its step at the end', slideOut, 3.75 * S, { pose: { x: 100 }, weight: 0.75 }],
    [
      'moves between several steps',
      { ...slideIn, steps: [step(0, { x: 100 }), step(S / 2, { x: 0, opacity: 0.5 })] },
      S / 4,
      { pose: { x: 50, opacity: 0.75 }, weight: 1 },
    ],
    [
      'swings back in a mirrored loop',
      { ...spin, phase: 'loop', mirror: true, steps: [step(0.5 * S, { x: 10 })] },
      S / 2,
      { pose: { x: 10 }, weight: 1 },
    ],
    ['does nothing while disabled', { ...slideIn, disabled: true }, 0, undefined],
  ])('%s', (_, animation, ticks, result) => {
    expect(evaluateTextAnimator(animation, at(ticks))).toEqual(result)
  })
})

describe('the elements of a text', () => {
  // An element without a result is at rest and counts as 0, so these lists can't tell a finished
  // element from one the selector leaves out.
  const weights = (split: TextSplit, ticks: number, total = 3) =>
    Array.from(
      { length: total },
      (_, index) =>
        evaluateTextAnimator({ ...slideIn, split }, at(ticks), { index, total })?.weight ?? 0,
    )

  test('start one after another', () => {
    // At half time the first word has arrived, the second is half way and the third has yet to
    // move. That fits starts at 0, 0.25 and 0.5 of the phase, with each move lasting half of it.
    expect(weights(byWord({}, { amount: 0.5 }), S / 2)).toEqual([0, 0.5, 1])
    expect(weights(byWord({}, { amount: 0.5, reverse: true }), S / 2)).toEqual([1, 0.5, 0])
    // With nothing left to move in, each one jumps.
    expect(weights(byWord({}, { amount: 1 }), 0)).toEqual([0, 1, 1])
    // The last word jumps between these two times, slightly before the phase ends at `S`.
    expect(weights(byWord({}, { amount: 1 }), 0.9901 * S)).toEqual([0, 0, 1])
    expect(weights(byWord({}, { amount: 1 }), 0.9902 * S)).toEqual([0, 0, 0])
  })

  test('are weighed by the selectors in turn', () => {
    const half = { ...WHOLE_RANGE, end: 50 }
    const extra = { ...WHOLE_RANGE, kind: 'range', mode: 'subtract', amount: 40 }
    // Five words lie at 0, 25, 50, 75 and 100 percent, and the end of a range is inclusive, so the
    // third still counts. With three words and the extra selector, 0.4 is taken from each weight:
    // 1 becomes 0.6, and 0 stays 0 instead of turning negative.
    expect(weights(byWord({ selector: half }), 0, 5)).toEqual([1, 1, 1, 0, 0])
    expect(weights(byWord({ selector: half, extraSelectors: [extra] }), 0, 3)).toEqual([
      0.6, 0.6, 0,
    ])
    const shuffled = { ...half, order: { random: { seed: 5 } } }
    const order = seededShuffle(5, 5)
    // The shuffled list is read as the place given to each word, not as the word found at each
    // place. Places 0 to 2 of five lie within the first 50 percent.
    expect(weights(byWord({ selector: shuffled }), 0, 5)).toEqual(
      order.map((place) => (place <= 2 ? 1 : 0)),
    )
  })

  test('follow the tracks of the selector', () => {
    // The end of the range grows from 0 to 100 percent over the phase, and the middle word of
    // three lies at 50. It is outside at 40 percent and inside at 60, while the phase itself acts
    // at both times.
    const end = [
      { atTicks: 0, value: 0, easing: 'linear' as const },
      { atTicks: S, value: 100, easing: 'linear' as const },
    ]
    const animation = { ...slideIn, split: byWord(), selectorAnimation: { end } }
    const acts = (ticks: number) =>
      evaluateTextAnimator(animation, at(ticks), { index: 1, total: 3 }) !== undefined
    expect([acts(0.4 * S), acts(0.6 * S)]).toEqual([false, true])
  })
})

test.each<[Partial<RangeSelector>, number, boolean, number]>([
  [{ start: 75, end: 25 }, 50, false, 1],
  [{ start: 50, feather: 50 }, 25, false, 1],
  [{ start: 50, feather: 50, shape: 'ramp_up' }, 25, false, 0.5],
  [{ start: 50, feather: 50, shape: 'triangle' }, 12.5, false, 0.5],
  [{ end: 50, mode: 'subtract' }, 75, false, 1],
  [{ end: 50, mode: 'subtract' }, 75, true, 0],
  [{ amount: 50, easeHigh: 80 }, 0, true, 0.4],
])('a range %j weighs position %d (extra: %s) with %d', (fields, position, isExtra, weight) => {
  const selector = { ...WHOLE_RANGE, ...fields }
  // Among 201 elements each index is half a percent, so doubling the position gives a whole index
  // even for 12.5.
  expect(rangeSelectorAmount(selector, position * 2, 201, isExtra)).toBeCloseTo(weight, 9)
})

test('random orders and noises repeat with their seed', () => {
  expect(seededShuffle(1, 9)).toEqual([0])
  expect(seededShuffle(20, 9)).toEqual(seededShuffle(20, 9))
  expect(seededShuffle(20, 9)).not.toEqual(seededShuffle(20, 10))
  expect(seededShuffle(20, 9).toSorted((a, b) => a - b)).toEqual([...Array(20).keys()])
  const wiggly = {
    kind: 'wiggly' as const,
    mode: 'add' as const,
    minAmount: -50,
    maxAmount: 100,
    wigglesPerSecond: 2,
    correlation: 100,
    seed: 3,
  }
  // Ten seconds at two wiggles per second cross about twenty noise values, enough for the amounts
  // to spread widely between the bounds of -0.5 and 1.
  const amounts = Array.from({ length: 200 }, (_, i) => wigglySelectorAmount(wiggly, i / 20, i))
  expect(Math.min(...amounts)).toBeGreaterThanOrEqual(-0.5)
  expect(Math.max(...amounts) - Math.min(...amounts)).toBeGreaterThan(0.8)
  // At a correlation of 100 the index has no influence, so elements 0 and 7 move as one.
  expect(wigglySelectorAmount(wiggly, 1.3, 0)).toBe(wigglySelectorAmount(wiggly, 1.3, 7))
})

test('equal progress keys mean an equal look', () => {
  const windows = animationWindows([slideIn], 4 * S)
  const key = (ticks: number) => animationProgressKey(slideIn, at(ticks), windows)
  expect(key(S / 4)).toEqual([0.25])
  expect(key(2 * S)).toEqual(['rest'])
  const loop = { ...spin, phase: 'loop' as const, delayTicks: S }
  const loopKey = (ticks: number) =>
    animationProgressKey(loop, at(ticks), { inEnd: 0, outStart: 4 * S, scale: 1 })
  // The delay keeps the loop at rest at first. The two later times are one period apart and share
  // a key because they look the same.
  expect([0.5, 1.25, 2.25].map((time) => loopKey(time * S))).toEqual([['rest'], [0.25], [0.25]])
})

test('a background combines its phases within the time there is', () => {
  // The delay of the out phase is expected after its move, not before it: the phase claims the
  // last two seconds, fades from 2 to 3 and then stays at opacity 0. `transitProgress` instead
  // adds a delay to the start.
  const background = {
    in: { durationTicks: S, steps: [step(0, { scaleX: 0 })] },
    out: { durationTicks: S, delayTicks: S, steps: [step(S, { opacity: 0 })] },
  }
  const stands = (time: number, duration = 4) =>
    evaluateBackgroundAnimation(background, time * S, duration * S)
  const neutral = { opacity: 1, scaleX: 1, scaleY: 1, x: 0, y: 0, rotation: 0 }
  expect(stands(0.25)).toEqual({ ...neutral, scaleX: 0.25 })
  expect(stands(1.5)).toBeUndefined()
  expect(stands(2.5)).toEqual({ ...neutral, opacity: 0.5 })
  expect(stands(3.5)).toEqual({ ...neutral, opacity: 0 })
  // An item of half a second shortens the in phase to that length, so a quarter of a second is
  // already half way.
  expect(stands(0.25, 0.5)).toMatchObject({ scaleX: 0.5 })
})

describe('scheduled animations', () => {
  const schedule = { edge: 'start' as const, offsetTicks: 0, perGapTicks: 0, eachTicks: S }
  const rise: ScheduledTextAnimation = {
    kind: 'scheduled',
    phase: 'in',
    split: { by: 'whole' },
    durationTicks: S,
    steps: [{ ...step(0, { y: 100 }), indexPose: { y: 10 } }],
    schedule,
    coordinates: 'relative',
  }
  const leave: ScheduledTextAnimation = {
    ...rise,
    phase: 'out',
    steps: [step(S, { opacity: 0.5 })],
    schedule: { ...schedule, edge: 'end', offsetTicks: -S, eachTicks: 0 },
    coordinates: 'absolute',
  }

  test('give each element its own time and pose', () => {
    const pose = (time: number, index: number) =>
      evaluateScheduledAnimations([rise, leave], time * S, 4 * S, 0, index, 2, { y: 5 }).pose
    // Element 0 is half way from 100 to rest, and the relative 50 is added to the base of 5.
    // Element 1 starts a second later and until then holds its first step, 100 plus 10 for its
    // index, hence 115. Half way through its own move it has 55 left, hence 60. `leave` starts one
    // second before the end, so at 3.5 its opacity is half way from 1 to 0.5.
    expect(pose(0.5, 0)).toEqual({ y: 55 })
    expect(pose(0.5, 1)).toEqual({ y: 115 })
    expect(pose(1.5, 1)).toEqual({ y: 60 })
    expect(pose(3.5, 0)).toEqual({ y: 5, opacity: 0.75 })
  })

  test('that overlap in relative steps are left out and reported', () => {
    // `early` shares the schedule of `rise` and both are relative, so they collide. The absolute
    // `leave` is still applied and gives the 0.75.
    const early = { ...leave, coordinates: 'relative' as const, schedule }
    const result = evaluateScheduledAnimations([rise, early, leave], 3.5 * S, 4 * S, 0, 0, 1, {})
    expect(result).toEqual({
      pose: { opacity: 0.75 },
      issues: ['MAIN_BUG_LEGACY_TEXT_SPACING_OVERLAP_HISTORY'],
    })
  })
})
