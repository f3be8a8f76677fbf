/*
 * Puts frames through a real WebGL context in both directions: into textures as copies, and back
 * out as bytes. The copy tests upload a VideoFrame or its raw pixels with copyFrame and compare
 * the textures with computed pictures or with what the platform draws. The reading tests compare
 * NV12 bytes with a formula worked out on the CPU, or compare one way of reading with another.
 * Several also check that no pooled texture stays on loan.
 */
import { expect, onTestFinished, test } from 'vitest'

import { destroyCompositor } from '../create-compositor.ts'
import { drawQuad, presentTexture } from '../drawing/draw-quad.ts'
import { loseContext, WebGLContextLostError } from '../gl/context.ts'
import {
  canvasPicture,
  createTestCompositor,
  expectSamePicture,
  pictureOf,
  pixelAt,
  readTexture,
  textureOf,
  texturesOnLoan,
  upsideDown,
} from '../testing/index.ts'
import type { Picture } from '../testing/index.ts'
import { copyFrame } from './copy-frame.ts'
import { readDrawnFrame, readThroughBuffer } from './read-drawn-frame.ts'
import { pictureByteLength, readFramePixels } from './read-frame-pixels.ts'

const SIZE = { width: 64, height: 32 }
/**
 * Red grows with the column and green with the row, so a shifted, turned or mirrored copy cannot
 * pass for the right one. Nothing clips: red ends at 252, green at 248, and blue falls from 255 to
 * 129.
 */
const RAMP = pictureOf(64, 32, (x, y) => [4 * x, 8 * y, 255 - 2 * x, 255])

const frameOf = ({ data, width, height }: Picture, shown: object = {}): VideoFrame => {
  const coded = { codedWidth: width, codedHeight: height }
  const frame = new VideoFrame(data, { format: 'RGBX', timestamp: 0, ...coded, ...shown })
  onTestFinished(() => frame.close())
  return frame
}

test('a frame gives copies of its whole, of a part, and of a copy', () => {
  const compositor = createTestCompositor()
  const region = { x: 8, y: 4, width: 20, height: 10 }
  const requests = [{ width: 20, height: 10, region }, SIZE]
  const decoded = copyFrame(compositor, { colour: frameOf(RAMP) }, requests)
  // The second round copies from the full-size copy of the first, so both sources must give the
  // same part and whole.
  const derived = copyFrame(compositor, { copy: decoded[1]! }, requests)
  for (const [part, whole] of [decoded, derived]) {
    expectSamePicture(readTexture(compositor, whole!.handle, 'uploaded'), RAMP, { tolerance: 0 })
    expectSamePicture(
      readTexture(compositor, part!.handle, 'uploaded'),
      pictureOf(20, 10, (x, y) => pixelAt(RAMP, x + 8, y + 4)),
      { tolerance: 0 },
    )
  }
  // Open copies are not counted in the pool. Closing one hands its texture over, and the second
  // close must not list that texture twice.
  expect(compositor.texturePool.all.size).toBe(0)
  const [, closed] = derived
  closed!.close()
  closed!.close()
  expect(compositor.texturePool.free.map(({ texture }) => texture)).toEqual([
    closed!.handle.texture,
  ])
  // The closed copy's texture is used again. The picture is upside down this time, so leftovers of
  // the old one would show.
  const [next] = copyFrame(compositor, { colour: frameOf(upsideDown(RAMP)) }, [SIZE])
  expect(next!.handle.texture).toBe(closed!.handle.texture)
  expectSamePicture(readTexture(compositor, next!.handle, 'uploaded'), upsideDown(RAMP))
  // Copies outlive the compositor: the one still open keeps its texture, while one closed
  // afterwards must not leave its own behind.
  destroyCompositor(compositor)
  next!.close()
  const isAlive = [decoded[1]!, next!].map(({ handle }) => compositor.gl.isTexture(handle.texture))
  expect(isAlive).toEqual([true, false])
})

test('a much smaller copy averages fine lines instead of picking among them', () => {
  const compositor = createTestCompositor()
  // Each small pixel covers 8 columns, two of them at 240, so the average is 480 / 8 = 60. Picking
  // single columns would give 0 or 240.
  const lines = pictureOf(64, 32, (x) => [x % 4 === 0 ? 240 : 0, 0, 0, 255])
  const requests = [SIZE, { width: 8, height: 4 }]
  const [whole, small] = copyFrame(compositor, { colour: frameOf(lines) }, requests)
  expectSamePicture(readTexture(compositor, whole!.handle, 'uploaded'), lines, { tolerance: 0 })
  expectSamePicture(
    readTexture(compositor, small!.handle, 'uploaded'),
    pictureOf(8, 4, () => [60, 0, 0, 255]),
  )
  expect(texturesOnLoan(compositor)).toBe(0)
})

test.each([
  { rotation: 90, flip: false },
  { rotation: 180, flip: false },
  { rotation: 270, flip: true },
  { rotation: 0, flip: false, displayWidth: 96, displayHeight: 32 },
])('a frame and its bytes both stand as the platform shows them: %o', (shown) => {
  const compositor = createTestCompositor()
  const frame = frameOf(RAMP, shown)
  // The frame works out its own display size: a quarter turn makes 64x32 into 32x64. The raw
  // pixels are given the same size, so both sources face one expected picture.
  const { displayWidth: width, displayHeight: height } = frame
  const image = new ImageData(RAMP.data, 64, 32)
  const pixels = { ...shown, image, displayWidth: width, displayHeight: height }
  const expected = canvasPicture(width, height, (context) => context.drawImage(frame, 0, 0))
  for (const colour of [pixels, frame]) {
    const [copy] = copyFrame(compositor, { colour }, [{ width, height }])
    expectSamePicture(readTexture(compositor, copy!.handle, 'uploaded'), expected, { tolerance: 1 })
  }
})

test('frames that cannot be copied say why', () => {
  const compositor = createTestCompositor()
  const colour = frameOf(RAMP)
  const alpha = frameOf(pictureOf(2, 2, () => []))
  expect(() => copyFrame(compositor, { colour, alpha }, [SIZE])).toThrow(
    'WebM alpha frame 2x2 differs from its colour frame 64x32',
  )
  // The request names no region, so the limit is the whole frame, and 65 is one column more than
  // its 64.
  expect(() => copyFrame(compositor, { colour }, [{ width: 65, height: 32 }])).toThrow(
    'A frame copy is never larger than its region',
  )
})

test('a picture too large for one strip arrives whole', () => {
  const compositor = createTestCompositor()
  // Red and green repeat after 256 pixels, so blue holds the higher bits of both positions. At x =
  // 300, y = 260 the pixel is 44, 4, 17, and no other pixel has the same three values.
  const picture = pictureOf(600, 500, (x, y) => [x % 256, y % 256, (x >> 8) * 16 + (y >> 8), 255])
  const texture = textureOf(compositor, picture)
  expect(readTexture(compositor, texture, 'uploaded').data).toEqual(picture.data)
})

/** BT.709 in limited range, from its definition. */
const nv12Of = (picture: Picture): number[] => {
  const { width, height } = picture
  const lumaOf = ([r, g, b]: number[]): number => 0.2126 * r! + 0.7152 * g! + 0.0722 * b!
  const luma: number[] = []
  const chroma: number[] = []
  for (let y = 0; y < height; y += 1) {
    for (let x = 0; x < width; x += 1) {
      luma.push(16 + (219 / 255) * lumaOf(pixelAt(picture, x, y)))
      // Luma is kept for each pixel but chroma once per 2x2 block, at its even corner. The block
      // reads one pixel to the right and one below, so both sides must be even.
      if (x % 2 === 1 || y % 2 === 1) continue
      const block = [0, 1, 2, 3].map((at) => pixelAt(picture, x + (at % 2), y + (at >> 1)))
      const mean = [0, 1, 2].map((c) => block.reduce((sum, pixel) => sum + pixel[c]! / 4, 0))
      // Blue difference comes before red. The divisors are 2 * (1 - 0.0722) and 2 * (1 - 0.2126),
      // which bring each difference to at most 127.5 either way: pure blue gives 128 + 112 = 240.
      chroma.push(128 + ((224 / 255) * (mean[2]! - lumaOf(mean))) / 1.8556)
      chroma.push(128 + ((224 / 255) * (mean[0]! - lumaOf(mean))) / 1.5748)
    }
  }
  return [...luma, ...chroma]
}

// A row of 16 bytes fills four texels exactly. A row of 6 needs two texels, or 8 bytes, so its
// padding has to be taken out.
test.each([16, 6])('a canvas %d pixels wide is read as NV12', (width) => {
  const compositor = createTestCompositor()
  const picture = pictureOf(width, 4, (x, y) => [(x * 97) % 256, y * 85, (x * y * 53) % 256, 255])
  drawQuad(compositor, textureOf(compositor, picture), { outputWidth: width, outputHeight: 4 })
  const bytes = new Uint8Array(pictureByteLength('nv12', width, 4))
  readFramePixels(compositor, 'nv12', width, 4, bytes)
  const errors = nv12Of(picture).map((value, index) => Math.abs(value - bytes[index]!))
  // Rounding to a whole byte costs up to 0.5, which leaves only 0.02 for the arithmetic on the
  // GPU.
  expect(Math.max(...errors)).toBeLessThan(0.52)
  expect(texturesOnLoan(compositor)).toBe(0)
})

test.each([16, 6])(
  'a drawn frame %d pixels wide is read as the canvas would show it',
  async (width) => {
    const compositor = createTestCompositor()
    // Alpha starts at 128 and no colour exceeds 128, so each pixel is valid as premultiplied
    // colour.
    const picture = pictureOf(width, 4, (x, y) => [(x * 37) % 128, y * 40, 128 - x, 128 + x * y])
    const drawn = textureOf(compositor, picture, 'drawn')
    const [shown, atOnce, buffered] = Array.from(
      { length: 3 },
      () => new Uint8Array(pictureByteLength('nv12', width, 4)),
    )
    await readDrawnFrame(compositor, drawn, atOnce!)
    // Called directly, so that the buffer is tested even where readDrawnFrame picks the direct
    // read for a software renderer.
    await readThroughBuffer(compositor, drawn, buffered!)
    presentTexture(compositor, drawn, { flipY: true, outputWidth: width, outputHeight: 4 })
    readFramePixels(compositor, 'nv12', width, 4, shown!)
    expect([atOnce, buffered]).toEqual([shown, shown])
    // Three arrays of zeros would be equal too, so the bytes must also vary.
    expect(new Set(shown).size).toBeGreaterThan(8)
    expect(texturesOnLoan(compositor)).toBe(0)
  },
)

test('a read that cannot give the frame fails', async () => {
  const compositor = createTestCompositor()
  expect(() => readFramePixels(compositor, 'rgba', 1, 1, new Uint8Array(3))).toThrow(
    'A 1x1 rgba picture takes 4 bytes, not 3',
  )
  // Nine bytes is the right length for 3x2, so this call passes the length check and fails on the
  // odd width.
  expect(() => readFramePixels(compositor, 'nv12', 3, 2, new Uint8Array(9))).toThrow(
    'An NV12 picture has an even width and height, not 3x2',
  )
  loseContext(compositor.gl)
  for (const format of ['rgba', 'nv12'] as const) {
    // The length is right for each format, which leaves the lost context as the reason to fail.
    const bytes = new Uint8Array(pictureByteLength(format, 4, 2))
    expect(() => readFramePixels(compositor, format, 4, 2, bytes)).toThrow(WebGLContextLostError)
  }
  const lost = { texture: {}, width: 4, height: 2 }
  const reading = readDrawnFrame(compositor, lost, new Uint8Array(12))
  await expect(reading).rejects.toThrow(WebGLContextLostError)
})
