import { type Picture, pixelAt } from '../../../compositor/testing/index.ts'
import type { TextBounds } from '../../raster/index.ts'

/** The box of the pixels that pass a test: by default of all that are not clear. */
export function inkOf(
  picture: Picture,
  isInk = ([, , , alpha]: number[]) => alpha! > 24,
): TextBounds | undefined {
  let [left, top, right, bottom] = [Infinity, Infinity, -1, -1]
  for (let y = 0; y < picture.height; y++) {
    for (let x = 0; x < picture.width; x++) {
      if (!isInk(pixelAt(picture, x, y))) continue
      ;[left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x), y]
    }
  }
  return right < 0
    ? undefined
    : { x: left, y: top, width: right - left + 1, height: bottom - top + 1 }
}

export const isRed = ([red, green]: number[]): boolean => red! > 200 && green! < 60
