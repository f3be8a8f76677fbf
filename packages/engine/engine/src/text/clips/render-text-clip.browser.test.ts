import type { TextStyle } from '@kavrix/editor-document'
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest'

import type { Compositor } from '../../compositor/index.ts'
import {
  createTestCompositor,
  expectSamePicture,
  inVisualPass,
  pixelAt,
  readTexture,
  texturesOnLoan,
} from '../../compositor/testing/index.ts'
import { loadTestFonts } from '../../testing/test-fonts.ts'
import { createTextFontsState } from '../fonts/index.ts'
import { getTextLayoutCache } from '../raster/index.ts'
import { prepareTextFonts, renderTextClip, type TextClipRequest } from './index.ts'
import {
  entranceOf,
  inkOf,
  isRed,
  requestOf,
  SECOND,
  splitBy,
  TEST_STYLE,
  textOf,
} from './testing/index.ts'

const STROKED: TextStyle = { stroke: { color: '#000000', width: 4 } }

beforeAll(() => loadTestFonts(TEST_STYLE.fontFamily))

const draw = (compositor: Compositor, request: TextClipRequest, scale = 1) =>
  inVisualPass(compositor, () => {
    const { handle, ...bounds } = renderTextClip(compositor, request, undefined, scale)
    return { ...bounds, picture: readTexture(compositor, handle, 'drawn') }
  })

test.each([1, 0.5, 2])('a text stands upright at its place in a fixed box at scale %d', (scale) => {
  const backgrounds: TextStyle['backgrounds'] = [
    { around: 'block', look: { kind: 'box', fill: '#ff0000' } },
  ]
  const text = textOf('L', { backgrounds, align: 'right', verticalAnchor: 'bottom' })
  const { picture, layoutBounds } = draw(
    createTestCompositor(),
    requestOf(text, { bounds: { width: 120, height: 80 } }),
    scale,
  )
  expect([layoutBounds.width, layoutBounds.height].map(Math.round)).toEqual([120, 80])
  const box = inkOf(picture, isRed)!
  expect(Math.hypot(box.width - 120 * scale, box.height - 80 * scale)).toBeLessThan(2)
  const letter = inkOf(picture, ([, green]) => green! > 127)!
  expect(letter.x - box.x).toBeGreaterThan(90 * scale)
  expect(letter.y - box.y).toBeGreaterThan(40 * scale)
  const right = letter.x + letter.width - 2
  expect(
    [letter.y + 1, letter.y + letter.height - 2].map((y) => isRed(pixelAt(picture, right, y))),
  ).toEqual([true, false])
})

test('capitals are drawn as if they had been typed', () => {
  const compositor = createTestCompositor()
  const typed = draw(compositor, requestOf(textOf('AB CD')))
  const transformed = draw(compositor, requestOf(textOf('ab cd', { textTransform: 'uppercase' })))
  expectSamePicture(transformed.picture, typed.picture)
})

test('the same time gives the same picture, and later frames paint and build nothing', () => {
  const compositor = createTestCompositor()
  const animations = [
    entranceOf(
      { y: 20, opacity: 0, rotation: 40, blur: 2, fillColor: '#ff0000' },
      splitBy('char', 0.5),
    ),
  ]
  const at = (seconds: number) =>
    draw(
      compositor,
      requestOf(textOf('Hey you', STROKED), { animations, elapsedTicks: seconds * SECOND }),
    ).picture
  at(2)
  const paint = vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText')
  onTestFinished(() => paint.mockRestore())
  const [first, other, again] = [at(0.4), at(0.8), at(0.4)]
  expectSamePicture(again, first, { tolerance: 0 })
  expect(other.data).not.toEqual(first.data)
  expect([
    paint.mock.calls.length,
    getTextLayoutCache(compositor).stats.misses,
    texturesOnLoan(compositor),
  ]).toEqual([0, 1, 0])
})

test('a blur spreads a text around its own place', () => {
  const compositor = createTestCompositor()
  const animations = [entranceOf({ blur: 3 })]
  const at = (elapsedTicks: number) =>
    draw(compositor, requestOf(textOf('LT'), { animations, elapsedTicks }), 2).picture
  const [blurred, sharp] = [inkOf(at(0))!, inkOf(at(2 * SECOND))!]
  expect(blurred.height).toBeGreaterThan(sharp.height + 4)
  expect(Math.abs(blurred.y + blurred.height / 2 - sharp.y - sharp.height / 2)).toBeLessThan(1.5)
  expect(Math.abs(blurred.x + blurred.width / 2 - sharp.x - sharp.width / 2)).toBeLessThan(1.5)
})

test.each<[string, TextStyle]>([
  ['size', { fontSize: 100_000 }],
  ['glow', { fontSize: 400, glow: { color: '#fff', radius: 24, strength: 1, blend: 'normal' } }],
])('a text of an impossible %s is refused unpainted, and the next is drawn', (_, style) => {
  const compositor = createTestCompositor()
  const paint = vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText')
  onTestFinished(() => paint.mockRestore())
  expect(() => draw(compositor, requestOf(textOf('Big', style)))).toThrow(
    /^Text raster exceeds texture budget: \d+x\d+$/,
  )
  expect(paint.mock.calls.filter(([text]) => 'Big'.includes(text))).toEqual([])
  expect(inkOf(draw(compositor, requestOf(textOf('Big'))).picture)).toBeDefined()
})

test('odd texts draw without an error', () => {
  const compositor = createTestCompositor()
  const runs = [
    { start: 0, end: 1, style: {} },
    { start: 1, end: 2, style: { stroke: STROKED.stroke } },
  ]
  for (const text of [
    textOf(''),
    textOf('  \n '),
    textOf('\ud83d', STROKED),
    { ...textOf('🙂'), runs },
  ]) {
    expect(draw(compositor, requestOf(text)).picture.width).toBeGreaterThan(0)
  }
})

test('a text is laid out only when its font has come', async () => {
  const state = createTextFontsState(() => undefined)
  const request = {
    families: ['Titan One'],
    layout: requestOf(textOf('Hi', { fontFamily: 'Titan One' })),
  }
  const waiting = prepareTextFonts(state, 'title', request)
  expect([waiting.ready, waiting.layout]).toEqual([false, undefined])
  await waiting.fonts
  expect(prepareTextFonts(state, 'another', request).layout!.contentBounds.width).toBeGreaterThan(
    20,
  )
})
