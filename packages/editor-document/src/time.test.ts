import { expect, test } from 'vitest'

import {
  frameDurationTicks,
  microsecondsToTicks,
  secondsToTicks,
  TICKS_PER_SECOND,
  ticksToMicroseconds,
  unitsToTicks,
} from './time.ts'

test('large times convert without drift', () => {
  const aWeek = 7 * 24 * 3600
  expect(ticksToMicroseconds(aWeek * TICKS_PER_SECOND)).toBe(aWeek * 1_000_000)
  expect(microsecondsToTicks(aWeek * 1_000_000 + 1)).toBe(aWeek * TICKS_PER_SECOND + 706)
  expect(unitsToTicks(44_100 * aWeek + 1, 44_100)).toBe(aWeek * TICKS_PER_SECOND + 16_000)
  expect(ticksToMicroseconds(-TICKS_PER_SECOND / 2)).toBe(-500_000)
  expect(secondsToTicks(-2.5 / TICKS_PER_SECOND)).toBe(-2)
})

test.each([
  [24, 29_400_000],
  [30, 23_520_000],
  [29.97, 23_543_544],
  [240, 2_940_000],
])('a frame at %d frames per second lasts %d ticks', (rate, ticks) => {
  expect(frameDurationTicks(rate)).toBe(ticks)
})

test.each([
  [0, 'Invalid frame rate 0'],
  [-30, 'Invalid frame rate -30'],
  [Infinity, 'Invalid frame rate Infinity'],
  [1e10, 'Invalid frame duration 0'],
])('a frame rate of %d is refused', (rate, message) => {
  expect(() => frameDurationTicks(rate)).toThrow(message)
})
