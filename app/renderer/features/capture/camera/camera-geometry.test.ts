/*
 * Checks the camera's geometry with plain numbers: the default place, the way through fractions to
 * a smaller stage, and resizing by a corner.
 */
import { expect, test } from 'vitest'

import { cameraFrameOf, cameraRectOf, resizeCameraRect } from './camera-geometry.ts'

test('the default place is the lower right corner, and a stored one fits any stage', () => {
  const rect = cameraRectOf(1080, 1920, null, 16 / 9)
  expect(rect).toEqual({
    x: expect.closeTo(496.8),
    y: expect.closeTo(1573.05),
    width: 540,
    height: 303.75,
  })
  // The centre lies at -130 of 1080; on a stage of 108 that is -13, and half the width of 54
  // further left gives -40.
  const partlyOutside = cameraFrameOf({ ...rect, x: -400 }, 1080, 1920)
  expect(cameraRectOf(108, 192, partlyOutside, 16 / 9)).toMatchObject({
    x: expect.closeTo(-40),
    width: 54,
  })
})

test.each([
  ['top-left', 100, 190, { x: 100, y: 100, width: 200, height: 100 }],
  ['bottom-right', 210, 250, { x: 200, y: 150, width: 200, height: 100 }],
  ['top-right', 200, 200, { x: 200, y: 175, width: 50, height: 25 }],
] as const)(
  'dragging the %s corner keeps shape, opposite corner and a least size',
  (corner, x, y, resized) => {
    const start = { x: 200, y: 150, width: 100, height: 50 }
    expect(resizeCameraRect(start, corner, x, y, 1000, 2)).toEqual(resized)
  },
)
