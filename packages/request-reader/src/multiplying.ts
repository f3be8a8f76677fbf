import { readFileSync } from 'node:fs'

/** A matrix where `multiply.wat` finds it; each row is filled up to whole fours. */
export type Laid = { rows: number; columns: number; at: number }

type Exports = {
  memory: WebAssembly.Memory
  multiply: (
    matrix: number,
    inputs: number,
    outputs: number,
    rows: number,
    rowBytes: number,
    count: number,
  ) => void
}

const BYTES = Float32Array.BYTES_PER_ELEMENT
const PAGE_BYTES = 65_536
/** So many vectors are multiplied at once, none of them longer than this. */
const MOST_VECTORS = 16
const MOST_NUMBERS = 1_024
const [INPUTS, OUTPUTS] = [0, MOST_VECTORS * MOST_NUMBERS]

const program = new WebAssembly.Module(
  Uint8Array.from(readFileSync(new URL('../model/multiply.wasm', import.meta.url))),
)
const { memory, multiply } = new WebAssembly.Instance(program).exports as Exports

let end = 2 * MOST_VECTORS * MOST_NUMBERS * BYTES
memory.grow(Math.ceil(end / PAGE_BYTES))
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

/** A matrix times each of some vectors, and a bias added to it: all at once, it is read only once. */
export function linearOfEach(
  { at, rows, columns }: Laid,
  bias: Float32Array,
  inputs: Float32Array[],
): Float32Array[] {
  const [width, height] = [filledUp(columns), filledUp(rows)]
  const outputs: Float32Array[] = []
  for (let start = 0; start < inputs.length; start += MOST_VECTORS) {
    const count = Math.min(MOST_VECTORS, inputs.length - start)
    for (let place = 0; place < count; place++) {
      numbers.fill(0, INPUTS + place * width + columns, INPUTS + (place + 1) * width)
      numbers.set(inputs[start + place]!, INPUTS + place * width)
      numbers.set(bias, OUTPUTS + place * height)
    }
    multiply(at, INPUTS * BYTES, OUTPUTS * BYTES, height, width * BYTES, count)
    for (let place = 0; place < count; place++)
      outputs.push(numbers.slice(OUTPUTS + place * height, OUTPUTS + place * height + rows))
  }
  return outputs
}

export const linear = (matrix: Laid, bias: Float32Array, input: Float32Array): Float32Array =>
  linearOfEach(matrix, bias, [input])[0]!
