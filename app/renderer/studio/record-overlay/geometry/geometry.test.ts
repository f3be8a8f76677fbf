import { expect, test } from 'vitest'

import { assignLayoutRects, canvasSizeFor, draggedRect, gripAt, toPixelRect } from './index.ts'
import { pixelRect } from './rects.ts'

const FULL_HD = { width: 1920, height: 1080 }
const UNKNOWN = { width: 0, height: 0 }

function boxesOf(...args: Parameters<typeof assignLayoutRects>) {
  const { screen, webcam } = assignLayoutRects(...args)
  return [screen, webcam].map((rect) =>
    Object.values(toPixelRect(rect, args[2])).map(Math.round).join(' '),
  )
}

test.each([
  ['split_h', '0 0 960 1080', '960 0 960 1080'],
  ['split_wide', '0 0 1260 1080', '1260 0 660 1080'],
  ['split_short', '0 242 960 596', '960 242 960 596'],
  ['pip_side', '0 0 1620 1080', '1260 135 660 810'],
  ['pip_portrait', '0 0 1230 1080', '1230 346 690 388'],
  ['pip_br', '0 0 1920 1080', '1478 638 422 422'],
] as const)('%s places screen and camera', (layout, screen, camera) => {
  expect(boxesOf(layout, false, FULL_HD, UNKNOWN)).toEqual([screen, camera])
})

test('a tall canvas stacks the halves, and a swapped screen keeps its shape', () => {
  const tall = canvasSizeFor(1280, 'portrait')
  expect(boxesOf('split_h', true, tall, { width: 1600, height: 800 })).toEqual([
    '0 1170 1080 540',
    '0 0 1080 960',
  ])
})

test.each([
  [{ x: 500, y: 500 }, { x: 9000, y: -9000 }, pixelRect(1520, 0, 400, 200)],
  [{ x: 810, y: 610 }, { x: 9000, y: 0 }, pixelRect(400, 400, 1360, 680)],
  [{ x: 390, y: 400 }, { x: 9000, y: 0 }, pixelRect(684.8, 542.4, 115.2, 57.6)],
])('a drag from %o by %o stays on the canvas and large enough', (from, travel, expected) => {
  const start = pixelRect(400, 400, 400, 200)
  const dragged = draggedRect(start, gripAt(start, from)!, travel, FULL_HD)
  expect(Object.values(dragged)).toEqual(
    Object.values(expected).map((value) => expect.closeTo(value)),
  )
})
