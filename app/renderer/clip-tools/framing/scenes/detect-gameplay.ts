import type { CropRegion } from '../../layouts/geometry/index.ts'
import { type FaceFrame, meanOf, upperMedian } from '../faces/index.ts'

const GRID = 16
const SECONDS_APART = 2
/** In the units of the thumbnails. */
const CALM_DIFFERENCE = 4

function cellsOutside({ x, y, width, height }: CropRegion): number[] {
  return Array.from({ length: GRID * GRID }, (_, index) => index).filter((index) => {
    const across = ((index % GRID) + 0.5) / GRID
    const down = (Math.floor(index / GRID) + 0.5) / GRID
    return across < x || across > x + width || down < y || down > y + height
  })
}

function valueAt(thumbnail: readonly number[], index: number): number {
  const value = thumbnail[index]
  if (value === undefined) throw new RangeError(`No item at index ${index} of ${thumbnail.length}`)
  return value
}

/** Whether the picture outside a region keeps changing; nothing without pictures to compare. */
export function detectGameplay(
  frames: readonly FaceFrame[],
  region: CropRegion,
): boolean | undefined {
  const cells = cellsOutside(region)
  const pictures = frames.flatMap(({ time, thumbnail }) => (thumbnail ? [{ time, thumbnail }] : []))
  const differences = pictures.flatMap(({ time, thumbnail }, index) => {
    const before = pictures[index - 1]
    if (!before || time - before.time < SECONDS_APART) return []
    const changeAt = (cell: number) =>
      Math.abs(valueAt(thumbnail, cell) - valueAt(before.thumbnail, cell))
    return [cells.length === 0 ? 0 : meanOf(cells.map(changeAt))]
  })
  return differences.length === 0 ? undefined : upperMedian(differences) > CALM_DIFFERENCE
}
