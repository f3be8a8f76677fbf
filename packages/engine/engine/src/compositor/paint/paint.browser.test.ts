/*
 * Draws paints and clip geometry with a real compositor and compares the pixels with pictures made
 * by a 2D canvas or computed by hand. Most of the cases share one box of 160 by 90, whose shorter
 * side of 90 turns the corner fractions into pixels. The merging of gradient stops is also checked
 * directly, without drawing. Tolerances allow for the different rounding and smoothing of the two
 * renderers.
 */
import type { Paint } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import {
  canvasPicture,
  createTestCompositor,
  expectSamePicture,
  pictureOf,
  pixelAt,
  readCanvas,
  textureOf,
} from '../testing/index.ts'
import type { Picture } from '../testing/index.ts'
import { drawClipGeometry } from './draw-clip-geometry.ts'
import type { ClipGeometry, ClipGeometryOptions } from './draw-clip-geometry.ts'
import { drawPaint } from './draw-paint.ts'
import { gradientStops } from './gradient-stops.ts'

const SIZE = { width: 160, height: 90 }
/**
 * Out of order, with two stops at 0.5, so the gradients cover both sorting and a hard edge: yellow
 * comes before it and teal after it. A canvas also sorts by offset and keeps the order of equal
 * ones.
 */
const STOPS = [
  { offset: 0.9, color: '#0000ff' },
  { offset: 0.1, color: '#ff0000' },
  { offset: 0.5, color: '#ffff00' },
  { offset: 0.5, color: '#008080' },
]

type MakeGradient = (context: OffscreenCanvasRenderingContext2D) => CanvasGradient

// Each canvas gradient spells out the axis that the paint should get. Upwards, the paint's own
// axis lies at x = 80 and the canvas's at x = 0, which gives the same picture because colour does
// not change across a gradient's direction.
test.each<[string, Paint, MakeGradient]>([
  [
    'upwards',
    { gradient: 'linear', angle: 0, stops: STOPS },
    (context) => context.createLinearGradient(0, 90, 0, 0),
  ],
  [
    'from corner to corner',
    { gradient: 'linear', angle: 45, stops: STOPS },
    (context) => context.createLinearGradient(17.5, 107.5, 142.5, -17.5),
  ],
  [
    'out to the farthest corner',
    { gradient: 'radial', focus: [0.25, 0], stops: STOPS },
    (context) => context.createRadialGradient(40, 0, 0, 40, 0, 150),
  ],
])('a gradient runs %s', (_, paint, makeGradient) => {
  const compositor = createTestCompositor()
  drawPaint(compositor, paint, {}, SIZE)
  const expected = canvasPicture(160, 90, (context) => {
    const gradient = makeGradient(context)
    for (const { offset, color } of STOPS) gradient.addColorStop(offset, color)
    context.fillStyle = gradient
    context.fillRect(0, 0, 160, 90)
  })
  expectSamePicture(readCanvas(compositor), expected, { tolerance: 2, skipEdges: true })
})

test('a palette colour is premultiplied, faded and masked', () => {
  const compositor = createTestCompositor()
  const mask = textureOf(
    compositor,
    pictureOf(1, 90, (_, y) => [0, 0, 0, y < 45 ? 255 : 0]),
  )
  // The alpha of 0x80 is 128 / 255, about 0.5, and the opacity halves it to about 0.25, or 64 of
  // 255. Premultiplied, full red becomes 64 too. The mask then keeps the upper 45 rows.
  drawPaint(compositor, { slot: 2 }, { 2: '#ff000080' }, { ...SIZE, mask, opacity: 0.5 })
  expectSamePicture(
    readCanvas(compositor),
    pictureOf(160, 90, (_, y) => (y < 45 ? [64, 0, 0, 64] : [0, 0, 0, 0])),
  )
})

test('opacity stops cut the colour stops, with two stops at a hard edge', () => {
  const stops = gradientStops({
    gradient: 'linear',
    angle: 0,
    stops: [
      { offset: 0.2, color: '#ff000010' },
      { offset: 1, color: '#0000ff' },
    ],
    opacityStops: [
      { offset: 0.4, alpha: 0.2 },
      { offset: 0.4, alpha: 1 },
      { offset: 0, alpha: 0 },
    ],
  })
  // At 0 the red of the first colour stop holds, although its alpha is 0, because these colours
  // are straight. At 0.2 the opacity is halfway from 0 to 0.2, which rounds to 26; the 0x10 in the
  // colour itself is dropped.
  expect(
    stops.map(({ offset, colour }) => [offset, ...colour.map((c) => Math.round(c * 255))]),
  ).toEqual([
    [0, 255, 0, 0, 0],
    [0.2, 255, 0, 0, 26],
    [0.4, 191, 0, 64, 51],
    [0.4, 191, 0, 64, 255],
    [1, 0, 0, 255, 255],
  ])
})

test('a paint that cannot be drawn says why and draws nothing', () => {
  const compositor = createTestCompositor()
  // One more than the limit, spread evenly from 0 to 1.
  const stops = Array.from({ length: 17 }, (_, index) => ({ offset: index / 16, color: '#fff' }))
  // Returns a function, so that the error is thrown inside the expectation.
  const draw = (paint: Paint) => () => drawPaint(compositor, paint, {}, SIZE)
  expect(draw({ gradient: 'linear', angle: 0, stops })).toThrow(
    'A paint has more than 16 stops: 17',
  )
  expect(draw({ slot: 3 })).toThrow('Unbound palette slot 3')
  // Both paints fail while their uniforms are being put together, before the draw call is entered,
  // so the canvas is still transparent.
  expect(pixelAt(readCanvas(compositor), 80, 45)).toEqual([0, 0, 0, 0])
})

/**
 * Stretches a single blue pixel over the box, so whatever shape or second colour shows up comes
 * from the geometry and not from the source.
 */
const blueClip = (framing: ClipGeometry, options?: Partial<ClipGeometryOptions>): Picture => {
  const compositor = createTestCompositor()
  const blue = pictureOf(1, 1, () => [0, 0, 255, 255])
  drawClipGeometry(compositor, textureOf(compositor, blue), framing, { ...SIZE, ...options })
  return readCanvas(compositor)
}

// The fractions 0.8, 0.1, -1 and 0.3 are clamped to between 0 and 0.5 and multiplied by 90, giving
// 45, 9, 0 and 27. A reflection of the draw itself leaves the corners where they were asked for.
// One that is only announced swaps left and right now, so that the later reflection puts them
// back.
test.each([
  ['as given', {}, [45, 9, 0, 27]],
  ['in place under a reflection', { reflectX: true }, [45, 9, 0, 27]],
  ['ready for a later reflection', { geometryReflection: { reflectX: true } }, [9, 45, 27, 0]],
])('corners are rounded %s', (_, options, radii) => {
  const expected = canvasPicture(160, 90, (context) => {
    context.fillStyle = '#0000ff'
    context.roundRect(0, 0, 160, 90, radii)
    context.fill()
  })
  const shown = blueClip({ cornerRadius: [0.8, 0.1, -1, 0.3] }, options)
  expectSamePicture(shown, expected, { tolerance: 12, skipEdges: true })
})

test('round corners and their stroke are smooth', () => {
  // A canvas itself smooths too coarsely to be compared with at this size.
  const large = canvasPicture(640, 360, (context) => {
    context.scale(4, 4)
    context.fillStyle = '#ff0000'
    context.roundRect(0, 0, 160, 90, 45)
    context.fill()
    context.beginPath()
    context.fillStyle = '#0000ff'
    // The inner edge lies 6 pixels in from each side, so its radius is 45 - 6 = 39.
    context.roundRect(6, 6, 148, 78, 39)
    context.fill()
  })
  // Averages each block of 4 by 4 large pixels into one: the remainder of the index picks the
  // column and the shifted index the row.
  const expected = pictureOf(160, 90, (x, y) => {
    const parts = Array.from({ length: 16 }, (_, at) =>
      pixelAt(large, 4 * x + (at % 4), 4 * y + (at >> 2)),
    )
    return [0, 1, 2, 3].map((channel) => parts.reduce((sum, part) => sum + part[channel]! / 16, 0))
  })
  const stroke = { width: 6, style: 'solid', paint: '#ff0000' } as const
  const shown = blueClip({ cornerRadius: [0.5, 0.5, 0.5, 0.5], stroke })
  expectSamePicture(shown, expected, { tolerance: 40 })
})

// Any rotation other than 0 takes the geometry pass, even without corners or a stroke. After a
// quarter turn the edges run along the pixel grid again, so no pixel is partly covered.
test.each([
  ['a slightly turned clip is', 0.1, true],
  ['a clip turned to its side is not', Math.PI / 2, false],
])('%s smooth at its edges', (_, rotation, isSmooth) => {
  const { data } = blueClip({}, { rotation, width: 60, height: 60 })
  // Every fourth byte is an alpha. Hard edges leave at most two values, inside and outside, so a
  // third one proves smoothing.
  const alphas = new Set(data.filter((_value, index) => index % 4 === 3))
  expect(alphas.size > 2).toBe(isSmooth)
})

test('a stroke lies inside the edge and follows the corners', () => {
  const expected = canvasPicture(160, 90, (context) => {
    context.fillStyle = '#ff0000'
    context.roundRect(0, 0, 160, 90, 27)
    context.fill()
    context.beginPath()
    context.fillStyle = '#0000ff'
    context.roundRect(10, 10, 140, 70, 17)
    context.fill()
  })
  const stroke = { width: 5, style: 'solid', paint: '#ff0000' } as const
  // At 2 pixels to a unit the box still covers 160 by 90. The stroke of 5 becomes 10 pixels and
  // the radius of 0.3 * 45 = 13.5 becomes 27, which leaves 17 for the inner edge.
  const inUnits = { width: 80, height: 45, units: 2 }
  const shown = blueClip({ cornerRadius: [0.3, 0.3, 0.3, 0.3], stroke }, inUnits)
  expectSamePicture(shown, expected, { skipEdges: true })
})

// The round corner goes from 45 outside to 35 inside the stroke, while square corners stay square
// on both edges.
test.each([
  ['in place', { reflectX: true }, [45, 0, 0, 0], [35, 0, 0, 0]],
  ['later', { geometryReflection: { reflectX: true } }, [0, 45, 0, 0], [0, 35, 0, 0]],
])('a stroke follows uneven corners of a clip mirrored %s', (_, options, outer, inner) => {
  const expected = canvasPicture(160, 90, (context) => {
    context.fillStyle = '#ff0000'
    context.roundRect(0, 0, 160, 90, outer)
    context.fill()
    context.beginPath()
    context.fillStyle = '#0000ff'
    context.roundRect(10, 10, 140, 70, inner)
    context.fill()
  })
  const stroke = { width: 10, style: 'solid', paint: '#ff0000' } as const
  const shown = blueClip({ cornerRadius: [0.5, 0, 0, 0], stroke }, options)
  expectSamePicture(shown, expected, { tolerance: 12, skipEdges: true })
})

// Each pattern is the start of the top pixel row. At width 2 a long dash covers 8 pixels and a
// dash 4, both followed by a gap of 3. A width of 0 must leave no red at all, even though a stroke
// is given.
test.each([
  ['long_dash', 2, '########...########...'],
  ['dash', 2, '####...####...####...#'],
  ['dot', 2, '#...#...#...#...#...#.'],
  ['solid', 0, '......................'],
] as const)('a %s stroke of width %d', (style, width, pattern) => {
  const shown = blueClip({ stroke: { width, style, paint: '#ff0000' } })
  // Only full red counts as part of the stroke, so a pixel that blends with the blue shows as a
  // dot.
  const topRow = [...pattern].map((_, x) => (pixelAt(shown, x, 0)[0] === 255 ? '#' : '.'))
  expect(topRow.join('')).toBe(pattern)
})
