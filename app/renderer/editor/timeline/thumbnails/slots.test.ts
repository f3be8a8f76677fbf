/*
 * Checks the slot layout and the choice of frame times with worked numbers.
 */
import { expect, test } from 'vitest'

import { filmstripFrameTime, filmstripSlots, snapStepForZoom } from './slots.ts'

test('a clip of hours lays out only the slots near the view', () => {
  // At 80 px a slot, 8010 falls in slot 100 and 8200 rounds up to 103.
  const { slots, slotCount } = filmstripSlots(720_000, 80, 0, 7200, {
    minLeft: 8010,
    maxLeft: 8200,
  })
  expect([slotCount, slots.map(({ index }) => index)]).toEqual([9000, [100, 101, 102, 103]])
})

test('frames lie on a grid that never leaves the content', () => {
  expect([0.1, 2, 7.9, 999].map(snapStepForZoom)).toEqual([0.25, 0.5, 1, 16])
  const { slots, slotCount } = filmstripSlots(400, 100, 1.1, 4, { minLeft: 0, maxLeft: 400 })
  // The centres are 1.6, 2.6, 3.6 and 4.6; the outer slots take the content's first and last grid
  // times instead.
  expect(slots.map((slot) => filmstripFrameTime(slot, slotCount, 1.1, 4, 1))).toEqual([
    1.25, 3, 4, 5,
  ])
})
