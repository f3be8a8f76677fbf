import { SAMPLE_RATE } from './sound.ts'

/** The model sums up so many samples. */
const FRAME_MS = (384 / SAMPLE_RATE) * 1_000
/** The model turns to a token a little before it is heard. */
const LEAD_MS = 45

/**
 * When each row begins, in maps that tell for every token (a row) how much of it the model found in
 * each frame: on the best way through them that takes the tokens in their order.
 */
export function startsOf(maps: Float32Array[], rows: number): number[] {
  const columns = maps[0]!.length / rows
  const begins = new Uint8Array(rows * columns)
  // The best sums of the row above, each one column further on.
  let above = new Float64Array(columns + 1).fill(-Infinity)
  above[0] = 0
  for (let row = 0; row < rows; row++) {
    const sums = new Float64Array(columns + 1).fill(-Infinity)
    for (let column = 0; column < columns; column++) {
      const at = row * columns + column
      begins[at] = Number(above[column]! > sums[column]!)
      const found = maps.reduce((sum, map) => sum + map[at]!, 0)
      sums[column + 1] = Math.max(above[column]!, sums[column]!) + found
    }
    above = sums
  }
  const starts: number[] = []
  for (let column = columns - 1, row = rows - 1; column >= 0; column--) {
    if (begins[row * columns + column]) starts[row--] = column * FRAME_MS + LEAD_MS
  }
  return starts
}
