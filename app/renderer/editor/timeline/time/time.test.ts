/*
 * Checks the arithmetic of zoom bounds, ruler steps, time labels and snapping without rendering
 * anything. The expected values follow from a scale of 100 pixels a second at zoom 1.
 */
import { audio, project, video } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { clipEdgeTimes, seekTargetOf, snapGestureTime } from './snapping.ts'
import {
  formatTimecode,
  formatTimelineTime,
  formatTimeRange,
  rulerIntervals,
} from './time-labels.ts'
import { sliderFromZoom, wheelZoomFactor, zoomBounds, zoomFromSlider } from './zoom.ts'

// For 30 s in 900 px the widest view is 45 s, which gives 900 / 4500 = 0.2, a fit of 0.3 and a
// maximum 15 times the minimum. For 360,000 s the limit on the element's width brings the maximum
// down to 2/3.
test.each([
  [0, 800, [0.1, 0.1, 80]],
  [30, 900, [0.2, 0.3, 3]],
  [600, 900, [0.1, 0.1, 1.5]],
  [360_000, 900, [0.1, 0.1, 2 / 3]],
])('%d seconds in %d pixels may be zoomed within %j', (seconds, width, expected) => {
  const { min, fit, max } = zoomBounds(seconds, width)
  expect([min, fit, max]).toEqual(expected.map((zoom) => expect.closeTo(zoom)))
})

test('the slider is logarithmic and the wheel is limited', () => {
  const bounds = { min: 0.25, fit: 1, max: 4 }
  // From 0.25 to 4 is a factor of 16: halfway is 0.25 × 4 = 1, and zoom 2 lies at log 8 / log 16 =
  // 0.75.
  expect(zoomFromSlider(0.5, bounds)).toBeCloseTo(1)
  expect(sliderFromZoom(2, bounds)).toBeCloseTo(0.75)
  expect(sliderFromZoom(2, { min: 1, fit: 1, max: 1 })).toBe(0)
  expect(wheelZoomFactor({ deltaY: -100, deltaMode: 0 })).toBeCloseTo(1.4)
  // One page counts as 400 px, or four units, and is cut to three.
  expect(wheelZoomFactor({ deltaY: 1, deltaMode: 2 })).toBeCloseTo(1.4 ** -3)
})

test('the ruler counts frames only where they are wide enough', () => {
  // At 20 px a second, 5 s is the first step of at least 80 px, and 1 s is already wide enough for
  // the small ticks.
  expect([0.2, 1, 10].map((zoom) => rulerIntervals(zoom, 30))).toEqual([
    { major: 5, minor: 1 },
    { major: 1, minor: 1 },
    { major: 4 / 30, minor: 1 / 30 },
  ])
})

test.each([
  [formatTimelineTime(1.5, 10, 4 / 30, 30), '15f'],
  [formatTimelineTime(2, 10, 4 / 30, Number.NaN), '2s'],
  [formatTimelineTime(61, 120, 0.5, 30), '01:01'],
  [formatTimelineTime(3725, 4000, 5, 30), '1:02:05'],
  [formatTimelineTime(3725, 4000, 60, 30), '1:02'],
  [formatTimecode(75.5, 120), '01:15:50'],
  [formatTimecode(2.3, 120), '00:02:30'],
  [formatTimecode(3725, 4000), '1:02:05'],
  [formatTimecode(-3, 10), '00:00:00'],
  [formatTimeRange(65.4, 3725), '1:05 - 1:02:05'],
])('%s reads %s', (written, expected) => expect(written).toBe(expected))

test('a dragged time prefers a whole second, then the playhead, then the nearest edge', () => {
  const snap = (time: number, playhead: number) =>
    snapGestureTime(time, [4.45, 4.57, 4.92], playhead, 100)
  // At 100 px a second the reach is 0.1 s. The time 4.2 is 0.2 from the whole second and 0.25 from
  // the nearest edge, so nothing takes it.
  expect([snap(4.93, 4.93), snap(4.5, 4.58), snap(4.5, 0), snap(4.2, 0)]).toEqual([
    5,
    4.58,
    4.45,
    undefined,
  ])
})

test('the playhead lands on a near edge, else on a frame inside the project', () => {
  const rows = project({ main: [video('a', 0, 3), video('b', 3, 1)], sound: [audio('c', 1.25, 9)] })
  // The end of a and the start of b are both 3 and appear once.
  expect(clipEdgeTimes(rows, ['c'])).toEqual([0, 3, 4])
  const seek = (time: number) =>
    seekTargetOf(time, clipEdgeTimes(rows), { pixelsPerSecond: 100, fps: 10, duration: 5 }).time
  // 1.31 goes to the start of c at 1.25; 1.52 has no edge in reach and rounds to a tenth; the last
  // two are held inside the 5 s.
  expect([1.31, 1.52, -2, 7].map(seek)).toEqual([1.25, 1.5, 0, 5])
})
