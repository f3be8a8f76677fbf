/*
 * These tests draw masks through `renderFrameMask` in a real browser and read the pixels back.
 * Shapes are compared with a stored screenshot, with canvas drawings or by sampling single pixels,
 * and letters by the box and the balance of their ink. `maskPicture` is the common way in, and
 * `renderGlyphMaskCanvas` is called directly only for the limit on texture size.
 */
import type { ClipMask, ClipStroke } from '@kavrix/editor-document'
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Compositor } from '../../compositor/index.ts'
import {
  canvasPicture,
  createTestCompositor,
  expectSamePicture,
  inVisualPass,
  type Picture,
  pixelAt,
  readTexture,
} from '../../compositor/testing/index.ts'
import { loadTestFonts } from '../../testing/test-fonts.ts'
import { renderGlyphMaskCanvas } from './glyph-mask.ts'
import { GLYPH_MASK_FAMILY, renderFrameMask } from './index.ts'
import { SHAPE_PATHS } from './shape-paths.ts'

const maskPicture = (
  compositor: Compositor,
  mask: ClipMask,
  width: number,
  height: number,
  border = 0,
  style: ClipStroke['style'] = 'solid',
  content = { width, height },
): Picture =>
  inVisualPass(compositor, () => {
    // Mask, border and style are in the key so that pictures of equal size do not share a cached
    // texture.
    const key = JSON.stringify([mask, border, style])
    const handle = renderFrameMask(compositor, key, width, height, mask, border, content, style)
    return readTexture(compositor, handle, 'uploaded')
  })

/**
 * A pixel counts as inside when its alpha is more than half.
 */
const isInside = (picture: Picture, x: number, y: number) => pixelAt(picture, x, y)[3]! > 127

test('every shape, filled and as an outline', async () => {
  // Each shape takes two cells, filled and outlined, so a row holds five shapes and the seven rows
  // below have room for 35.
  const [size, pitch, columns] = [60, 64, 10]
  const sheet = document.body.appendChild(document.createElement('canvas'))
  onTestFinished(() => sheet.remove())
  sheet.style.cssText = 'position: fixed; left: 0; top: 0; background: black'
  sheet.width = columns * pitch
  sheet.height = 7 * pitch
  // The viewport is made as large as the sheet, so that the screenshot shows all of it.
  await page.viewport(sheet.width, sheet.height)
  const compositor = createTestCompositor()
  // Every mask gets the star's numbers, but only the star reads them.
  const masks = Object.keys(SHAPE_PATHS).map(
    (shape) => ({ shape, points: 7, innerRadius: 0.4 }) as ClipMask,
  )
  const pictures = masks.flatMap((mask) =>
    [0, 2].map((border) => maskPicture(compositor, mask, size, size, border)),
  )
  for (const [index, { data }] of pictures.entries()) {
    // Picture 13, for example, goes to column 3 of row 1, at (192, 64).
    const [x, y] = [(index % columns) * pitch, Math.floor(index / columns) * pitch]
    sheet.getContext('2d')!.putImageData(new ImageData(data, size), x, y)
  }
  await expect(sheet).toMatchScreenshot('shapes', {
    timeout: 50_000,
    comparatorName: 'pixelmatch',
    comparatorOptions: { threshold: 0.1, allowedMismatchedPixels: 20 },
  })
})

test('the crescent is a circle less a smaller one', () => {
  const expected = canvasPicture(80, 80, (context) => {
    context.fillStyle = '#fff'
    // Seven radians are more than a full turn, so the canvas draws the whole circle.
    context.arc(40, 40, 40, 0, 7)
    context.fill()
    context.globalCompositeOperation = 'destination-out'
    context.beginPath()
    // In a box of 80 the radius is 40, so the inner circle lies 0.35 and -0.1 of that from the
    // middle, at (54, 36), with a radius of 0.75 * 40 = 30.
    context.arc(54, 36, 30, 0, 7)
    context.fill()
  })
  expectSamePicture(maskPicture(createTestCompositor(), { shape: 'crescent' }, 80, 80), expected, {
    skipEdges: true,
    tolerance: 64,
  })
})

test('an aspect ratio stretches the shape over the content, and a border leaves it hollow', () => {
  const compositor = createTestCompositor()
  const circle = maskPicture(compositor, { shape: 'circle' }, 160, 80)
  const stretched = maskPicture(compositor, { shape: 'circle', aspectRatio: 1 }, 160, 80)
  const outline = maskPicture(compositor, { shape: 'circle' }, 160, 80, 6)
  // The plain circle spans 40 to 120, so of these three pixels only 80 is inside. Stretched it
  // spans the full 160 and holds all three. The border of 6 covers 37 to 43 and so only pixel 39.
  const along = (picture: Picture) => [4, 39, 80].map((x) => isInside(picture, x, 40))
  expect([circle, stretched, outline].map(along)).toEqual([
    [false, false, true],
    [true, true, true],
    [false, true, false],
  ])
})

// The counts follow from a circumference of about 628 and a width of 10. A long dash with its gap
// takes 55, giving 11.4 and so 11; a dash takes 35, giving 18; a dot takes 20, giving 31.
test.each([
  ['long_dash', 4, 11],
  ['dash', 2, 18],
  ['dot', 0.5, 31],
] as const)('a %s outline is broken evenly all the way round', (style, dash, count) => {
  const compositor = createTestCompositor()
  const outlineOf = (shape: 'circle' | 'diamond' | 'heart', style: ClipStroke['style']) =>
    maskPicture(compositor, { shape }, 200, 200, 10, style)
  const round = outlineOf('circle', style)
  // Samples the ring at radius 98, since the outer half of the line, beyond 100, falls outside the
  // picture at the sides.
  const inked = Array.from({ length: 2000 }, (_, step) => {
    const angle = (step * Math.PI) / 1000
    return isInside(
      round,
      Math.floor(100 + 98 * Math.cos(angle)),
      Math.floor(100 + 98 * Math.sin(angle)),
    )
  })
  // Counts the steps where ink begins. At step 0 `at(-1)` wraps round to the last sample, so a
  // dash across the start is not counted twice.
  expect(inked.filter((isInked, step) => isInked && !inked.at(step - 1))).toHaveLength(count)

  const inkOf = ({ data }: Picture) => data.reduce((sum, channel) => sum + channel, 0)
  for (const shape of ['circle', 'diamond', 'heart'] as const) {
    // Dividing by the solid outline cancels the length of the shape. What remains is the dash's
    // share of a period, such as 2 / 3.5 = 0.57 for a dash.
    const share = inkOf(outlineOf(shape, style)) / inkOf(outlineOf(shape, 'solid'))
    expect.soft(share, shape).toBeCloseTo(dash / (dash + 1.5), 1)
  }
})

test('a letter is drawn upright in its own font, and has no outline', async () => {
  await loadTestFonts(GLYPH_MASK_FAMILY)
  const compositor = createTestCompositor()
  const mask = { shape: 'glyph', char: 'L' } as const
  // The glyph's box is twice the content's 90, and the letter takes 0.7 of its height, which gives
  // 126 pixels.
  const expected = canvasPicture(90, 90, (context) => {
    Object.assign(context, {
      font: '126px "Archivo Black"',
      textAlign: 'center',
      fillStyle: '#fff',
    })
    context.fillText('L', 45, 45 + context.measureText('H').actualBoundingBoxAscent / 2)
  })
  expectSamePicture(maskPicture(compositor, mask, 90, 90), expected, { skipEdges: true })
  // Not one channel may be set, so the picture is fully transparent.
  expect(maskPicture(compositor, mask, 90, 90, 4).data.some(Boolean)).toBe(false)
})

test('letters and digits are whole, with as much room above as below', async () => {
  await loadTestFonts(GLYPH_MASK_FAMILY)
  const compositor = createTestCompositor()
  for (const char of 'HE147') {
    const picture = maskPicture(compositor, { shape: 'glyph', char }, 90, 90)
    const columns = Array.from({ length: 90 }, (_, x) => x)
    const rows = Array.from({ length: 90 }, (_, y) => y)
    const inked = rows.filter((y) => columns.some((x) => isInside(picture, x, y)))
    // Counts the empty rows above the first inked row and below the last one.
    const [above, below] = [inked[0]!, 89 - inked.at(-1)!]
    expect.soft(Math.abs(above - below), char).toBeLessThanOrEqual(1)
  }
})

/**
 * Gives left, top, width and height, in the order `drawImage` takes them. Pixels are listed row by
 * row, so the first and last inked ones give top and bottom, while left and right need a search.
 * The picture must contain ink.
 */
const inkBoxOf = (picture: Picture) => {
  const inked = Array.from({ length: picture.width * picture.height }, (_, at) => at).filter(
    (at) => picture.data[at * 4 + 3]! > 127,
  )
  const columns = inked.map((at) => at % picture.width)
  const [left, right] = [Math.min(...columns), Math.max(...columns) + 1]
  const [top, bottom] = [inked[0]!, inked.at(-1)!].map((at) => Math.floor(at / picture.width))
  return [left, top!, right - left, bottom! + 1 - top!] as const
}

test.each([
  ['W', 200, [124, 88]],
  ['W', 90, [90, 88]],
  ['K', 90, [90, 88]],
  ['Q', 200, [94, 90]],
  ['Q', 90, [90, 90]],
] as const)(
  '%s is squeezed, not cut, in a picture %d wide',
  async (char, width, [across, down]) => {
    await loadTestFonts(GLYPH_MASK_FAMILY)
    const compositor = createTestCompositor()
    const content = { width: 90, height: 90 }
    const letterIn = (width: number, height: number): Picture =>
      maskPicture(compositor, { shape: 'glyph', char }, width, height, 0, 'solid', content)
    // A picture of 180 is twice the content and so shows the whole glyph box. It serves as the
    // uncut model.
    const [whole, fitted] = [letterIn(180, 180), letterIn(width, 90)]
    const box = inkBoxOf(fitted)
    // A precision of -0.5 allows a difference of about 1.6 pixels.
    expect(box.slice(2)).toEqual([expect.closeTo(across, -0.5), expect.closeTo(down, -0.5)])
    const source = new OffscreenCanvas(180, 180)
    source.getContext('2d')!.putImageData(new ImageData(whole.data, 180), 0, 0)
    // Scales the whole letter into the measured box. A letter that had been cut would have the
    // right box but other ink inside it.
    const squeezed = canvasPicture(width, 90, (context) =>
      context.drawImage(source, ...inkBoxOf(whole), ...box),
    )
    const errors = fitted.data.map((value, at) => Math.abs(value - squeezed.data[at]!))
    expect(errors.reduce((sum, error) => sum + error) / errors.length).toBeLessThan(10)
  },
)

test('a letter keeps its size where its canvas has to shrink to the largest texture', () => {
  // The usual factor of 4 would need a canvas 800 high. The limit lowers it to 512 / 200 = 2.56,
  // and the texture's resolution follows, so the sprite still measures 100 by 200. No font is
  // loaded, as only sizes are checked.
  const sprite = renderGlyphMaskCanvas('letter_A', 100, 200, 512)
  expect([sprite.texture.baseTexture.realHeight, sprite.width, sprite.height]).toEqual([
    512, 100, 200,
  ])
})
