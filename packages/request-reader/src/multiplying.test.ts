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
    const weights = Int8Array.from({ length: rows * columns }, (_, at) => 127 * Math.sin(at))
    const steps = Float32Array.from({ length: rows }, (_, row) => (row + 1) / 5_000)
    const bias = waveOf(rows, 0)
    const inputs = Array.from({ length: count }, (_, at) => waveOf(columns, at))
    const found = linearOfEach(laid({ columns, weights, steps }), bias, inputs)
    expect(found).toHaveLength(count)
    for (const [place, input] of inputs.entries()) {
      const byHand = Array.from(bias, (start, row) =>
        input.reduce(
          (sum, value, at) => sum + value * weights[row * columns + at]! * steps[row]!,
          start,
        ),
      )
      expect(found[place]).toHaveLength(rows)
      byHand.forEach((value, row) => expect(found[place]![row]).toBeCloseTo(value, 1))
    }
  }
})

test('an input beyond what is expected counts as the highest', () => {
  const matrix = laid({ columns: 2, weights: Int8Array.of(100, -50), steps: Float32Array.of(0.01) })
  const [[high], [low]] = linearOfEach(matrix, Float32Array.of(0), [
    Float32Array.of(1_000, 0),
    Float32Array.of(-1_000, 0),
  ]) as [Float32Array, Float32Array]
  expect(high).toBeCloseTo(15, 3)
  expect(low).toBeCloseTo(-15, 3)
})
