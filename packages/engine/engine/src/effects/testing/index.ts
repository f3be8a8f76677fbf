/*
 * Computes reference pictures for effects on the CPU and fetches ones rendered by ffmpeg. A
 * generated or fetched picture goes through samplerOf, which turns bytes into a function of u and
 * v with channels from 0 to 1. An effect written against that function goes back through
 * computedPicture, which evaluates it at pixel centres and returns to bytes. Colours therefore
 * stay between 0 and 1 in the arithmetic and between 0 and 255 in a picture.
 */
import { type Picture, pictureOf, pixelAt } from '../../compositor/testing/index.ts'
import { media } from '../../testing/browser-media.ts'

export const WIDTH = 160
export const HEIGHT = 90

/** Channels from 0 to 1. */
export type Colour = number[]

/** Smooth, so that a read between texels is stable, and unlike itself under any flip. */
export const wavyPicture = (seed: number, width = WIDTH, height = HEIGHT): Picture =>
  pictureOf(width, height, (column, row) => {
    const [x, y] = [(column + 0.5) / width, (row + 0.5) / height]
    const waves = [
      Math.sin(9 * x + 3 * y * y + seed),
      Math.sin(7 * y - 4 * x * y + 2 * seed),
      Math.cos(11 * x * y + 3 * seed),
    ]
    // Waves swing from -1 to 1, so channels stay between 18 and 238 and clipping never flattens
    // them.
    return [...waves.map((wave) => 128 + 110 * wave), 255]
  })

export const mixed = (a: Colour, b: Colour, amount: number): Colour =>
  a.map((channel, index) => channel + (b[index]! - channel) * amount)

export const clamp01 = (value: number): number => Math.min(1, Math.max(0, value))

export const smoothstep = (start: number, end: number, value: number): number => {
  // A start above the end gives a falling ramp: from 1 to 0, a value of 0.25 has u = 0.75.
  const u = clamp01((value - start) / (end - start))
  return u * u * (3 - 2 * u)
}

/** Reads as a texture does: between texels, and with the edge repeated. */
export const samplerOf =
  (picture: Picture) =>
  (u: number, v: number): Colour => {
    // Texel centres lie at half steps: with a width of 160, u = 0.5 / 160 gives x = 0. The clamp
    // repeats the edge and keeps the rounded-up neighbour inside the picture.
    const x = Math.min(picture.width - 1, Math.max(0, u * picture.width - 0.5))
    const y = Math.min(picture.height - 1, Math.max(0, v * picture.height - 0.5))
    const row = (at: number) =>
      mixed(pixelAt(picture, Math.floor(x), at), pixelAt(picture, Math.ceil(x), at), x % 1)
    return mixed(row(Math.floor(y)), row(Math.ceil(y)), y % 1).map((channel) => channel / 255)
  }

export const computedPicture = (colourAt: (u: number, v: number) => Colour): Picture =>
  pictureOf(WIDTH, HEIGHT, (x, y) =>
    colourAt((x + 0.5) / WIDTH, (y + 0.5) / HEIGHT).map((channel) => channel * 255),
  )

export const weightedMean = (count: number, tap: (index: number) => [Colour, number]): Colour => {
  const taps = Array.from({ length: count }, (_, index) => tap(index))
  const total = taps.reduce((sum, [, weight]) => sum + weight, 0)
  // Dividing by the total means that the weights need not add up to 1, but their sum must not be
  // 0.
  return [0, 1, 2, 3].map(
    (channel) => taps.reduce((sum, [colour, weight]) => sum + colour[channel]! * weight, 0) / total,
  )
}

/** The first picture that an ffmpeg filter graph gives. */
export const ffmpegPicture = async (
  graph: string,
  width = WIDTH,
  height = HEIGHT,
): Promise<Picture> => {
  const output = ['-frames:v', '1', '-f', 'rawvideo', '-pix_fmt', 'rgba']
  const response = await fetch(
    await media.ffmpegFixture('.rgba', ['-filter_complex', graph, ...output]),
  )
  return { width, height, data: new Uint8ClampedArray(await response.arrayBuffer()) }
}
