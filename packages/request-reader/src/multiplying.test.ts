import { expect, test } from 'vitest'

import { laid, linear } from './multiplying.ts'

test('a matrix of any size is multiplied as it would be by hand', () => {
  for (const [rows, columns] of [
    [1, 1],
    [5, 3],
    [34, 169],
  ] as const) {
    const values = Array.from({ length: rows * columns }, (_, at) => Math.sin(at))
    const [bias, input] = [rows, columns].map((length) =>
      Float32Array.from({ length }, (_, at) => Math.cos(at)),
    ) as [Float32Array, Float32Array]
    const byHand = Array.from(bias, (start, row) =>
      input.reduce((sum, value, at) => sum + value * values[row * columns + at]!, start),
    )
    const found = linear(laid(rows, columns, values), laid(rows, 1, bias), input)
    expect(found).toHaveLength(rows)
    byHand.forEach((value, row) => expect(found[row]).toBeCloseTo(value, 4))
  }
})
