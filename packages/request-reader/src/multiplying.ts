import { readFileSync } from 'node:fs'

/** A matrix, or a column of numbers, where `multiply.wat` finds it; each row is filled up to whole fours. */
export type Laid = { rows: number; columns: number; at: number }

type Exports = {
  memory: WebAssembly.Memory
  multiply: (matrix: number, input: number, output: number, rows: number, rowBytes: number) => void
}

const BYTES = Float32Array.BYTES_PER_ELEMENT
const PAGE_BYTES = 65_536
/** No input and no output is longer. */
const MOST_NUMBERS = 2_048
const [INPUT, OUTPUT] = [0, MOST_NUMBERS * BYTES]

const program = new WebAssembly.Module(
  Uint8Array.from(readFileSync(new URL('../model/multiply.wasm', import.meta.url))),
)
const { memory, multiply } = new WebAssembly.Instance(program).exports as Exports

let end = 2 * MOST_NUMBERS * BYTES
let numbers = new Float32Array(memory.buffer)

const filledUp = (count: number): number => Math.ceil(count / 4) * 4

/** Keeps a matrix for as long as the application runs. */
export function laid(rows: number, columns: number, values: ArrayLike<number>): Laid {
  const at = end
  const width = filledUp(columns)
  end += filledUp(rows) * width * BYTES
  const missing = end - memory.buffer.byteLength
  if (missing > 0) memory.grow(Math.ceil(missing / PAGE_BYTES))
  numbers = new Float32Array(memory.buffer)
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++)
      numbers[at / BYTES + row * width + column] = values[row * columns + column]!
  return { rows, columns, at }
}

/** A matrix times a vector, and a bias added to it. */
export function linear(matrix: Laid, bias: Laid, input: Float32Array): Float32Array {
  const width = filledUp(matrix.columns)
  numbers.fill(0, input.length, width)
  numbers.set(input, INPUT)
  const output = OUTPUT / BYTES
  for (let row = 0; row < matrix.rows; row++)
    numbers[output + row] = numbers[bias.at / BYTES + row * 4]!
  multiply(matrix.at, INPUT, OUTPUT, filledUp(matrix.rows), width * BYTES)
  return numbers.slice(output, output + matrix.rows)
}
