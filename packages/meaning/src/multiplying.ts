import { readFileSync } from 'node:fs'

/** Rows of numbers, by the place of the first one and how far the next row is away */
export type Rows = { at: number; step: number }

/** A matrix as `multiply.wat` wants it, and what is added to each of its columns, by their places */
export type Laid = { at: number; bias: number; inner: number; columns: number }

type Exports = {
  memory: WebAssembly.Memory
  multiply: (
    inputs: number,
    inputBytes: number,
    matrix: number,
    bias: number,
    outputs: number,
    outputBytes: number,
    rows: number,
    inner: number,
    columns: number,
  ) => void
}

const PAGE_BYTES = 65_536
const { BYTES_PER_ELEMENT: BYTES } = Float32Array
/** Those of the encoder, and of what it makes of some texts */
const MOST_NUMBERS = 7_500_000

const program = new WebAssembly.Module(
  Uint8Array.from(readFileSync(new URL('../model/multiply.wasm', import.meta.url))),
)
const exported = new WebAssembly.Instance(program).exports as Exports
exported.memory.grow(Math.ceil((MOST_NUMBERS * BYTES) / PAGE_BYTES))

/** All that is multiplied lies here. */
export const numbers = new Float32Array(exported.memory.buffer)

const WIDTH = 8
let end = 0

/** The place of so many numbers that nothing else is written to */
export function roomFor(count: number): number {
  const at = end
  end += Math.ceil(count / WIDTH) * WIDTH
  if (end > numbers.length) throw new Error(`There is no room for ${count} numbers`)
  return at
}

/** Where the number of a row and a column lies in a matrix with so many rows */
export const placeIn = (inner: number, row: number, column: number): number =>
  (column - (column % WIDTH)) * inner + row * WIDTH + (column % WIDTH)

/** Keeps a matrix with as many columns as there are in its bias. */
export function laid(weights: Float32Array, bias: Float32Array): Laid {
  const columns = bias.length
  const inner = weights.length / columns
  const matrix = { at: roomFor(weights.length), bias: roomFor(columns), inner, columns }
  numbers.set(bias, matrix.bias)
  for (let row = 0; row < inner; row++)
    for (let column = 0; column < columns; column++)
      numbers[matrix.at + placeIn(inner, row, column)] = weights[row * columns + column]!
  return matrix
}

/** Writes up to three rows more than there are. */
export function multiply(inputs: Rows, matrix: Laid, outputs: Rows, count: number): void {
  exported.multiply(
    inputs.at * BYTES,
    inputs.step * BYTES,
    matrix.at * BYTES,
    matrix.bias * BYTES,
    outputs.at * BYTES,
    outputs.step * BYTES,
    count,
    matrix.inner,
    matrix.columns,
  )
}
