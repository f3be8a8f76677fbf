import { expect, test } from 'vitest'

import { laid, linearOfEach } from './multiplying.ts'

const waveOf = (length: number, start: number): Float32Array =>
  Float32Array.from({ length }, (_, at) => Math.cos(start + at))

test('a matrix of any size is multiplied with any number of vectors as it would be by hand', () => {
  for (const [rows, columns, count] of [
    [1, 1, 1],
    [5, 3, 2],
    [34, 169, 40],
  ] as const) {
    const values = Array.from({ length: rows * columns }, (_, at) => Math.sin(at))
    const bias = waveOf(rows, 0)
    const inputs = Array.from({ length: count }, (_, at) => waveOf(columns, at))
    const found = linearOfEach(laid(rows, columns, values), bias, inputs)
    expect(found).toHaveLength(count)
    for (const [place, input] of inputs.entries()) {
      const byHand = Array.from(bias, (start, row) =>
        input.reduce((sum, value, at) => sum + value * values[row * columns + at]!, start),
      )
      expect(found[place]).toHaveLength(rows)
      byHand.forEach((value, row) => expect(found[place]![row]).toBeCloseTo(value, 4))
    }
  }
})
