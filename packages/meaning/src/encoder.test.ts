import { expect, test } from 'vitest'

import { openEncoder } from './encoder.ts'
import { laid, multiply, numbers, roomFor } from './multiplying.ts'

test('rows are multiplied with a matrix as they would be by hand, however many there are', () => {
  const [inner, columns] = [5, 16]
  const weights = Float32Array.from({ length: inner * columns }, (_, at) => Math.cos(at))
  const bias = Float32Array.from({ length: columns }, (_, at) => at)
  const matrix = laid(weights, bias)
  for (const count of [1, 4, 7]) {
    const inputs = { at: roomFor(12 * inner), step: inner }
    const outputs = { at: roomFor(12 * columns), step: columns }
    for (let at = 0; at < count * inner; at++) numbers[inputs.at + at] = Math.sin(at)
    multiply(inputs, matrix, outputs, count)
    for (let row = 0; row < count; row++)
      for (let column = 0; column < columns; column++) {
        let sum = bias[column]!
        for (let at = 0; at < inner; at++)
          sum += Math.sin(row * inner + at) * weights[at * columns + column]!
        expect(numbers[outputs.at + row * columns + column]).toBeCloseTo(sum, 4)
      }
  }
})

test('a text means the same whichever others are read with it, and however long they are', async () => {
  const encode = await openEncoder('learnt')
  const long = 'We drove all night, and nobody said a word until the sea was there. '.repeat(20)
  const texts = ['', 'the dog', long, 'My father never learnt to swim.', `${long} The end.`, 'a']
  const together = encode([...texts, ...texts.toReversed()])
  for (const [at, text] of texts.entries()) {
    const [alone] = encode([text])
    expect(Math.hypot(...alone!)).toBeCloseTo(1, 5)
    for (const other of [together[at]!, together.at(-1 - at)!])
      expect(
        Math.max(...alone!.map((value, place) => Math.abs(value - other[place]!))),
      ).toBeLessThan(1e-5)
  }
})
