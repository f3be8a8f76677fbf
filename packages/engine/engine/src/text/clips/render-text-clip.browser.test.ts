/*
 * Draws text clips through a compositor in the browser and judges them by the pixels read back, by
 * the canvas calls made and by the layout cache. Requests go through `draw`, and `inkOf` then
 * finds the area covered by matching pixels. The tests that count cache misses or textures on loan
 * need a compositor of their own, because those counts belong to it.
 */
import type {
  ScheduledTextAnimation,
  TextAnimation,
  TextSplit,
  TextStyle,
} from '@kavrix/editor-document'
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
import { disposeTextLayouts, getTextLayoutCache } from '../raster/index.ts'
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

/**
 * The pixels are read inside the visual pass because the texture lives no longer than that. Only
 * the bounds and the copied picture leave it.
 */
const draw = (compositor: Compositor, request: TextClipRequest, scale = 1) =>
  inVisualPass(compositor, () => {
    const { handle, ...bounds } = renderTextClip(compositor, request, undefined, scale)
    return { ...bounds, picture: readTexture(compositor, handle, 'drawn') }
  })

test.each([1, 0.5, 2])('a text stands upright at its place in a fixed box at scale %d', (scale) => {
  const backgrounds: TextStyle['backgrounds'] = [
    { around: 'block', look: { kind: 'box', fill: '#ff0000' } },
  ]
  // Right and bottom put the letter in a corner, so a mix-up of sides shows on either axis.
  const text = textOf('L', { backgrounds, align: 'right', verticalAnchor: 'bottom' })
  const { picture, layoutBounds } = draw(
    createTestCompositor(),
    requestOf(text, { bounds: { width: 120, height: 80 } }),
    scale,
  )
  expect([layoutBounds.width, layoutBounds.height].map(Math.round)).toEqual([120, 80])
  const box = inkOf(picture, isRed)!
  // The errors in width and height together must stay below two output pixels.
  expect(Math.hypot(box.width - 120 * scale, box.height - 80 * scale)).toBeLessThan(2)
  // The red box has no green, so strong green can only come from the letter.
  const letter = inkOf(picture, ([, green]) => green! > 127)!
  // At scale 1 the letter has to start in the last 30 of the 120 units across and in the lower
  // half of the 80 down.
  expect(letter.x - box.x).toBeGreaterThan(90 * scale)
  expect(letter.y - box.y).toBeGreaterThan(40 * scale)
  // An L has ink at its right end only in the foot. The box must show there near the top and the
  // letter near the bottom, which an L drawn upside down would fail.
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
  // This first drawing does the painting and the layout. The spy is set up after it, so it counts
  // only what later frames paint.
  at(2)
  const paint = vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText')
  onTestFinished(() => paint.mockRestore())
  // Another time is drawn in between, so the repeat also shows that nothing of 0.8 lingers.
  const [first, other, again] = [at(0.4), at(0.8), at(0.4)]
  expectSamePicture(again, first, { tolerance: 0 })
  // Guards against an animation that does nothing, which would pass the comparison above.
  expect(other.data).not.toEqual(first.data)
  // The one miss is the layout made for the drawing at 2 seconds; the three later frames add none.
  expect([
    paint.mock.calls.length,
    getTextLayoutCache(compositor).stats.misses,
    texturesOnLoan(compositor),
  ]).toEqual([0, 1, 0])
})

test.each<[string, TextStyle, TextSplit['by'][]]>([
  ['a text', {}, ['whole']],
  ['an underlined text', { textDecoration: 'underline' }, ['word']],
  ['letters that are blurred themselves', { textDecoration: 'underline' }, ['line', 'char']],
])('a blur spreads %s around the same place', (_, style, splits) => {
  const compositor = createTestCompositor()
  const animations = splits.map((by) => entranceOf({ blur: 3 }, splitBy(by)))
  // Time 0 is the blurred start, and by 2 seconds the entrance is over.
  const [blurred, sharp] = [0, 2 * SECOND].map((elapsedTicks) => {
    const request = requestOf(textOf('HT', style), { animations, elapsedTicks })
    const { picture, renderedBounds } = draw(compositor, request, 2)
    const { x, y, width, height } = inkOf(picture)!
    // The centre of the ink in output pixels: the bounds are in layout units and are doubled for
    // scale 2, while the ink is already in pixels.
    return {
      x: 2 * renderedBounds.x + x + width / 2,
      y: 2 * renderedBounds.y + y + height / 2,
      height,
    }
  })
  // The blur must make the ink more than 4 pixels taller, yet move its centre by less than 3.
  expect(blurred!.height).toBeGreaterThan(sharp!.height + 4)
  expect(Math.hypot(blurred!.x - sharp!.x, blurred!.y - sharp!.y)).toBeLessThan(3)
  expect(texturesOnLoan(compositor)).toBe(0)
})

test('an underline does not show before its letters', () => {
  const compositor = createTestCompositor()
  const text = textOf('Hi', { ...STROKED, textDecoration: 'underline' })
  const animations = [entranceOf({ opacity: 0 }, splitBy('char'))]
  expect(inkOf(draw(compositor, requestOf(text, { animations })).picture)).toBeUndefined()
  // Once the entrance is over, the result must equal the same text without any animation, drawn by
  // a compositor that has seen neither.
  expectSamePicture(
    draw(compositor, requestOf(text, { animations, elapsedTicks: 2 * SECOND })).picture,
    draw(createTestCompositor(), requestOf(text)).picture,
  )
})

test.each([{}, STROKED])(
  'an emoji stays yellow while its text turns from blue to green, %j',
  (style) => {
    const compositor = createTestCompositor()
    const animations = [entranceOf({ fillColor: '#00ff00' })]
    for (const elapsedTicks of [0, SECOND / 2, 2 * SECOND]) {
      const request = requestOf(textOf('H🙂', { ...style, fill: '#0000ff' }), {
        animations,
        elapsedTicks,
      })
      const { picture } = draw(compositor, request)
      // Neither the blue nor the green of the text contains red, so a pixel strong in both red and
      // green has to belong to the emoji.
      expect(inkOf(picture, ([red, green]) => red! > 200 && green! > 150)).toBeDefined()
    }
  },
)

test('a scheduled animation runs only while no timed one is enabled', () => {
  const compositor = createTestCompositor()
  const rise: ScheduledTextAnimation = {
    ...entranceOf({ y: 40 }),
    kind: 'scheduled',
    phase: 'in',
    durationTicks: SECOND,
    schedule: { edge: 'start', offsetTicks: 0, perGapTicks: 0, eachTicks: SECOND },
    coordinates: 'relative',
  }
  const topWith = (animations: TextAnimation[]) => {
    const request = requestOf(textOf('H'), { animations, elapsedTicks: SECOND / 2 })
    const { picture, renderedBounds } = draw(compositor, request)
    return renderedBounds.y + inkOf(picture)!.y
  }
  // Moves sideways only, so it cannot itself change the top that is compared.
  const timed = entranceOf({ x: 10 })
  // Half of its one second has passed, so 20 of the 40 units of rise remain. The disabled timed
  // animation does not hold it back.
  expect(topWith([rise, { ...timed, disabled: true }])).toBe(topWith([]) + 20)
  expect(topWith([rise, timed])).toBe(topWith([]))
})

test('revealed letter spacing widens a centred text to both sides', () => {
  const compositor = createTestCompositor()
  const text = {
    ...textOf('HHH', { align: 'center' }),
    spacingReveal: { letterSpacing: { in: 0.5 } },
  }
  const [wide, settled] = [0, SECOND].map((elapsedTicks) => {
    const { picture, renderedBounds } = draw(compositor, requestOf(text, { elapsedTicks }))
    const { x, width } = inkOf(picture)!
    return { left: renderedBounds.x + x, width }
  })
  // Three letters have two gaps. Each is 16 wider at the start, which makes 32 in all, and
  // centring puts 16 of that on the left.
  expect(wide).toEqual({ left: settled!.left - 16, width: settled!.width + 32 })
})

test.each(['tile', 'stretch'] as const)('a picture to %s outlives a text that showed it', (fit) => {
  const image = new OffscreenCanvas(8, 8)
  const context = image.getContext('2d')!
  context.fillStyle = '#ff0000'
  context.fillRect(0, 0, 8, 8)
  const look = { kind: 'shape', shape: 'rect', texture: { assetId: 'paper', fit } } as const
  // The picture's key contains the fit, so the two cases do not share one registered picture.
  const request = requestOf(textOf('Hi', { backgrounds: [{ around: 'block', look }] }), {
    textures: new Map([['paper', { key: `red-${fit}`, image }]]),
  })
  // The first compositor's layouts are disposed of before the second one draws, so the second pass
  // fails if the picture went with them.
  for (const compositor of [createTestCompositor(), createTestCompositor()]) {
    const { picture, layoutBounds } = draw(compositor, request)
    expect(Math.abs(inkOf(picture, isRed)!.width - layoutBounds.width)).toBeLessThan(2)
    disposeTextLayouts(compositor)
  }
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
  // Counts only calls that paint some part of the word; `fillText` with other text does not matter
  // here.
  expect(paint.mock.calls.filter(([text]) => 'Big'.includes(text))).toEqual([])
  // The same compositor is used again, to show that the refusal left it in working order.
  expect(inkOf(draw(compositor, requestOf(textOf('Big'))).picture)).toBeDefined()
})

test('a text that its entry stretches beyond any texture is drawn coarser', () => {
  const animations = [entranceOf({ scaleX: 1000, scaleY: 1 })]
  const { picture, renderedBounds } = draw(
    createTestCompositor(),
    requestOf(textOf('Slam'), { animations }),
  )
  const { width } = inkOf(picture)!
  expect(width).toBeLessThan(8192)
  // Converts the ink from texture pixels to layout units: fewer than 8192 pixels must stand for
  // more than 50,000 units.
  expect((width * renderedBounds.width) / picture.width).toBeGreaterThan(50_000)
})

test.each([
  ['a roll of credits', 'height', 'Name\n'.repeat(400)],
  ['a news ticker', 'width', 'Breaking news '.repeat(80)],
] as const)('%s of a %s beyond any texture is drawn coarser', (_, side, value) => {
  const { picture, renderedBounds } = draw(createTestCompositor(), requestOf(textOf(value)))
  expect(picture[side]).toBeLessThanOrEqual(8192)
  // Ink in layout units again: the text keeps its full length although the texture stays within
  // 8192 pixels.
  const length = inkOf(picture)![side] * (renderedBounds[side] / picture[side])
  expect(length).toBeGreaterThan(8192)
})

test('odd texts draw without an error', () => {
  const compositor = createTestCompositor()
  // The emoji takes two UTF-16 units, so these runs cut it in half and put a stroke on the second
  // half only.
  const runs = [
    { start: 0, end: 1, style: {} },
    { start: 1, end: 2, style: { stroke: STROKED.stroke } },
  ]
  // Distance and blur below zero, as an animation that overshoots may give them.
  const overshot = { color: '#000000', opacity: 1, angle: 0, distance: -20, blur: -10, strength: 1 }
  const invisible = { kind: 'shape', shape: 'rect', fill: '#00000000', rotation: 5 } as const
  for (const text of [
    textOf('i', { shadow: overshot }),
    textOf('i', { backgrounds: [{ around: 'block', look: invisible }] }),
    textOf(''),
    textOf('  \n '),
    textOf('\ud83d', STROKED),
    { ...textOf('🙂'), runs },
  ]) {
    // Even the empty text has to yield a texture with some width.
    expect(draw(compositor, requestOf(text)).picture.width).toBeGreaterThan(0)
  }
})

test.each([0, -5])('a text whose animated size has reached %d shows nothing', (value) => {
  // Sizes of 0 and below are raised to a tiny minimum instead of giving way to the default size,
  // which would be visible.
  const animation = { fontSize: [{ atTicks: 0, value, easing: 'linear' as const }] }
  const { picture } = draw(createTestCompositor(), requestOf({ ...textOf('Grow'), animation }))
  expect(inkOf(picture, ([, green]) => green! > 127)).toBeUndefined()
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
  // A different owner key with the same font state: the loaded font serves it at once.
  expect(prepareTextFonts(state, 'another', request).layout!.contentBounds.width).toBeGreaterThan(
    20,
  )
})
