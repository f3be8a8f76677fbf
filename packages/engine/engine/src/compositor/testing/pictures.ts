import { expect } from 'vitest'

/** RGBA bytes, top row first; premultiplied wherever they meet a texture. */
export type Picture = { width: number; height: number; data: Uint8ClampedArray<ArrayBuffer> }

export const pictureOf = (
  width: number,
  height: number,
  pixel: (x: number, y: number) => readonly number[],
): Picture => {
  const data = new Uint8ClampedArray(width * height * 4)
  for (let y = 0; y < height; y += 1) {
    for (let x = 0; x < width; x += 1) data.set(pixel(x, y), (y * width + x) * 4)
  }
  return { width, height, data }
}

export const pixelAt = ({ width, data }: Picture, x: number, y: number): number[] => {
  const start = (y * width + x) * 4
  return [data[start]!, data[start + 1]!, data[start + 2]!, data[start + 3]!]
}

export const upsideDown = (picture: Picture): Picture =>
  pictureOf(picture.width, picture.height, (x, y) => pixelAt(picture, x, picture.height - 1 - y))

/** What a 2D canvas draws, premultiplied: a reference that owes nothing to the compositor. */
export const canvasPicture = (
  width: number,
  height: number,
  draw: (context: OffscreenCanvasRenderingContext2D) => void,
): Picture => {
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
  draw(context)
  const straight = context.getImageData(0, 0, width, height)
  return pictureOf(width, height, (x, y) => {
    const [red, green, blue, alpha] = pixelAt(straight, x, y)
    return [...[red!, green!, blue!].map((channel) => (channel * alpha!) / 255), alpha!]
  })
}

/** How far a point lies off the middle of its neighbours, at most, along one row. */
export const roughnessOf = (picture: Picture, row: number): number => {
  const alphas = Array.from({ length: picture.width }, (_, x) => pixelAt(picture, x, row)[3]!)
  const bends = alphas.slice(2).map((next, x) => Math.abs((alphas[x]! + next) / 2 - alphas[x + 1]!))
  return Math.max(...bends)
}

const distanceOf = (a: readonly number[], b: readonly number[]): number =>
  Math.max(...a.map((channel, index) => Math.abs(channel - b[index]!)))

const EDGE_CONTRAST = 12

const isAtEdge = (picture: Picture, x: number, y: number): boolean =>
  [-1, 0, 1].some((dy) =>
    [-1, 0, 1].some((dx) => {
      const nearX = Math.min(picture.width - 1, Math.max(0, x + dx))
      const nearY = Math.min(picture.height - 1, Math.max(0, y + dy))
      return distanceOf(pixelAt(picture, x, y), pixelAt(picture, nearX, nearY)) > EDGE_CONTRAST
    }),
  )

export type Comparison = {
  /** In levels of 255. */
  tolerance?: number
  /** Leaves out the pixels beside a step in the expected picture, where antialiasing differs. */
  skipEdges?: boolean
}

/** Names the pixel that is furthest off. */
export const expectSamePicture = (
  actual: Picture,
  expected: Picture,
  { tolerance = 1, skipEdges = false }: Comparison = {},
): void => {
  expect([actual.width, actual.height]).toEqual([expected.width, expected.height])
  let worst = { distance: 0, x: 0, y: 0 }
  actual.data.forEach((channel, index) => {
    const distance = Math.abs(channel - expected.data[index]!)
    if (distance <= Math.max(worst.distance, tolerance)) return
    const x = (index >> 2) % actual.width
    const y = Math.floor((index >> 2) / actual.width)
    if (!skipEdges || !isAtEdge(expected, x, y)) worst = { distance, x, y }
  })
  const { distance, x, y } = worst
  const found = `${pixelAt(actual, x, y).join()} instead of ${pixelAt(expected, x, y).join()}`
  expect(distance, `pixel (${x}, ${y}) is ${found}`).toBeLessThanOrEqual(tolerance)
}
