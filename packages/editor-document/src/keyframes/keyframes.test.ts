/*
 * Exercises the keyframe code through its index: easing curves, the value of a track at a tick,
 * the reading of saved keyframes and the merging of several tracks. Expected values are mostly
 * worked out by hand or from a closed formula, so a changed curve constant or tick rule shows up
 * here.
 */
import { describe, expect, test } from 'vitest'

import { TICKS_PER_SECOND } from '../time.ts'
import {
  applyEasing,
  type Easing,
  interpolateKeyframes,
  type KeyframeTrack,
  mergeKeyframeTracks,
  readSavedKeyframes,
  reverseEasing,
  solveCubicBezier,
  trackSampler,
} from './index.ts'

/**
 * The fields are spread last, so a direction given in them replaces 'out'.
 */
const curve = (fields: object) => ({ direction: 'out', ...fields }) as Easing

describe('easings', () => {
  // The first two rows fix what happens past the end: linear runs on to 1.5, while a bezier stays
  // at 1. Power 4 "in" at 0.5 is 0.5 to the fifth, hence 1 / 32.
  test.each<[Easing, number, number]>([
    ['linear', 1.5, 1.5],
    [{ bezier: [0.42, 0, 1, 1] }, 1.5, 1],
    [curve({ curve: 'power', power: 1, direction: 'inOut' }), 0.25, 0.125],
    [curve({ curve: 'power', power: 4, direction: 'in' }), 0.5, 1 / 32],
    [curve({ curve: 'back', overshoot: 1.7 }), 0.5, 1 - 2.7 / 8 + 1.7 / 4],
    [curve({ curve: 'circ' }), 0.5, Math.sqrt(0.75)],
    [curve({ curve: 'bounce' }), 2 / 2.75, 1],
    [curve({ curve: 'elastic', amplitude: 1, period: 0.3 }), 1, 1],
    [curve({ curve: 'expo' }), 0, 0],
    [curve({ curve: 'expo', direction: 'in' }), 1, 1],
  ])('%j at %d is %d', (easing, progress, eased) => {
    expect(applyEasing(easing, progress)).toBeCloseTo(eased, 9)
  })

  test('run backwards they mirror themselves', () => {
    const easings: Easing[] = [
      { bezier: [0.42, 0, 1, 1] },
      curve({ curve: 'elastic', amplitude: 2, period: 0.4 }),
      curve({ curve: 'sine', direction: 'inOut' }),
    ]
    for (const easing of easings) {
      for (const progress of [0.1, 0.35, 0.8]) {
        // Playing the reversed easing from the other end and flipping its result must give the
        // original value. The elastic case changes direction for this, while the inOut case is its
        // own reverse.
        const mirrored = 1 - applyEasing(reverseEasing(easing), 1 - progress)
        expect(mirrored).toBeCloseTo(applyEasing(easing, progress), 5)
      }
    }
  })

  test('steep handles are solved exactly', () => {
    // x(s) = s³ for these handles, so the curve is known.
    for (const progress of [0.001, 0.3, 0.999]) {
      // With both y handles at 1, y(s) is s³ - 3s² + 3s, the polynomial expected below. Progress
      // 0.001 is the case in which Newton's steps give up and bisection takes over.
      const eased = solveCubicBezier([0, 1, 0, 1], progress)
      const s = Math.cbrt(progress)
      expect(eased).toBeCloseTo(((s - 3) * s + 3) * s, 4)
    }
  })
})

describe('a track', () => {
  test('jumps at a tick with several values', () => {
    const track: KeyframeTrack = [
      { atTicks: 0, value: 0, easing: 'linear', coincident: [{ value: 10, easing: 'linear' }] },
      { atTicks: 100, value: 20, easing: 'linear', coincident: [{ value: 5, easing: 'hold' }] },
    ]
    // At tick 0 the first value still shows, and the segment then leaves from 10, so tick 50 is
    // halfway to 20. The last key shows its last value, 5, at its own tick.
    const values = [-1, 0, 50, 100].map((ticks) => interpolateKeyframes(track, ticks))
    expect(values).toEqual([0, 0, 15, 5])
  })

  test('shows a held value until after the next key, but not after the last one', () => {
    const track: KeyframeTrack = [
      { atTicks: 0, value: 1, easing: 'hold' },
      { atTicks: 100, value: 2, easing: 'hold' },
      { atTicks: 200, value: 3, easing: 'linear' },
    ]
    // Tick 100 still belongs to the held segment before it and gives 1; tick 101 gives 2. Tick 200
    // is the last key, which has no segment after it to wait for.
    const values = [99, 100, 101, 200].map((ticks) => interpolateKeyframes(track, ticks))
    expect(values).toEqual([1, 1, 2, 3])
  })
})

describe('saved keyframes', () => {
  const straight = { handleOut: { time: 0, value: 0 }, handleIn: { time: 1, value: 1 } }

  test('become a track in time order', () => {
    const saved = [
      { time: 2, value: 5, ...straight },
      { time: 0, value: 1, hold: true },
      { time: 1, value: 3, handleOut: { time: 0.3, value: 0 }, handleIn: { time: 1, value: 1 } },
    ]
    const clamp = (value: number) => Math.min(9, value)
    // Speed 2 doubles the times, and values are scaled, then offset, then clamped: 5 becomes 11
    // and is cut to 9. The held key has no handles, and none are asked of it.
    expect(readSavedKeyframes(saved, { speed: 2, scale: 2, offset: 1, clamp })).toEqual([
      { atTicks: 0, value: 3, easing: 'hold' },
      { atTicks: 2 * TICKS_PER_SECOND, value: 7, easing: { bezier: [0.3, 0, 1, 1] } },
      { atTicks: 4 * TICKS_PER_SECOND, value: 9, easing: 'linear' },
    ])
  })

  test('of one time become one key that jumps', () => {
    // The index serves as the value, so two keys at time 0 carry 0 and 1. Because a time is
    // shared, the straight handles stay a bezier instead of becoming 'linear'.
    const saved = [0, 0, 1].map((time, value) => ({ time, value, ...straight }))
    const easing = { bezier: [0, 0, 1, 1] }
    expect(readSavedKeyframes(saved, { speed: 1 })).toEqual([
      { atTicks: 0, value: 0, easing, coincident: [{ value: 1, easing }] },
      { atTicks: TICKS_PER_SECOND, value: 2, easing: 'linear' },
    ])
  })

  // The time 1e10 is a finite number, but its tick count is no longer a safe integer. The handle
  // cases need two keys, as handles are read only where a next key exists.
  test.each([
    [[], 'Invalid saved keyframes'],
    [[[]], 'Expected saved keyframe'],
    [[{ time: '0' }], 'Invalid keyframe time'],
    [[{ time: 1e10, value: 0 }], 'Invalid keyframe time'],
    [[{ time: 0, value: null }], 'Invalid keyframe value'],
    [
      [
        { time: 0, value: 0 },
        { time: 1, value: 0 },
      ],
      'Expected saved keyframe handle',
    ],
    [
      [
        { time: 0, value: 0, handleOut: { time: 0 } },
        { time: 1, value: 0, handleIn: { time: 1, value: 1 } },
      ],
      'Invalid keyframe handle',
    ],
  ])('%j is refused', (saved, message) => {
    expect(() => readSavedKeyframes(saved, { speed: 1 })).toThrow(message)
  })
})

describe('tracks merged into one', () => {
  const at = (seconds: number, value: number, easing: KeyframeTrack[0]['easing'] = 'linear') => ({
    atTicks: seconds * TICKS_PER_SECOND,
    value,
    easing,
  })

  test('give held values their whole segment', () => {
    const crop = [at(0, 0, 'hold'), at(1, 0.2, 'hold'), at(2, 0.5, 'hold')]
    // One track is absent, and the value falls as the crop grows: crops of 0, 0.2 and 0.5 leave
    // widths of 1000, 800 and 500.
    const width = mergeKeyframeTracks(
      [undefined, crop],
      (ticks) => 1000 * (1 - interpolateKeyframes(crop, ticks)),
      0.1,
    )!
    expect(
      [0.5, 1.5, 2.5].map((time) => interpolateKeyframes(width, time * TICKS_PER_SECOND)),
    ).toEqual([1000, 800, 500])
  })

  test('keep a single easing and stay within the tolerance elsewhere', () => {
    const ease = { bezier: [0.4, 0, 0.2, 1] } as Easing
    const x = [at(0, 0, ease), at(1, 100)]
    // A lone track comes back unchanged, bezier included, instead of being cut into straight
    // pieces.
    expect(mergeKeyframeTracks([x], trackSampler(x, 0), 0.1)).toEqual(x)

    // The second track's keys fall inside the eased segment of the first, so no single easing fits
    // there and the sum must be approximated.
    const tracks = [x, [at(0.5, 0, 'hold'), at(0.75, 40), at(2, 90, 'linear')]]
    const sum = (ticks: number) =>
      tracks.reduce((total, track) => total + interpolateKeyframes(track, ticks), 0)
    const merged = mergeKeyframeTracks(tracks, sum, 0.1)!
    for (let time = 0; time <= 2; time += 0.013) {
      const ticks = Math.round(time * TICKS_PER_SECOND)
      // The bound is wider than the tolerance of 0.1, because a straight piece is tested at three
      // points only and may stray further between them.
      expect(Math.abs(interpolateKeyframes(merged, ticks) - sum(ticks))).toBeLessThan(0.3)
    }
    expect(mergeKeyframeTracks([undefined], sum, 0.1)).toBeUndefined()
  })
})
