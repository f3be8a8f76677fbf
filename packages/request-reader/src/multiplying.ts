import { readFileSync } from 'node:fs'

/** A matrix in whole numbers, each row with the step that these stand for. */
export type Matrix = { columns: number; weights: Int8Array; steps: Float32Array }

/** A matrix where `multiply.wat` finds it. */
export type Laid = { columns: number; steps: Float32Array; at: number }

type Exports = {
  memory: WebAssembly.Memory
  multiply: (
    matrix: number,
    inputs: number,
    outputs: number,
    rows: number,
    columns: number,
    count: number,
  ) => void
}

const PAGE_BYTES = 65_536
const { BYTES_PER_ELEMENT: INPUT_BYTES } = Int16Array
const { BYTES_PER_ELEMENT: OUTPUT_BYTES } = Int32Array
/** So many vectors are multiplied at once, none of them longer than this. */
const MOST_VECTORS = 16
const MOST_NUMBERS = 4_096
const OUTPUTS = MOST_VECTORS * MOST_NUMBERS * INPUT_BYTES

/** Most inputs lie between -1 and 1: so the sum of a row fits into 32 bits. */
const INPUTS_TO_ONE = 2_048
const HIGHEST_INPUT = 15

const program = new WebAssembly.Module(
  Uint8Array.from(readFileSync(new URL('../model/multiply.wasm', import.meta.url))),
)
const { memory, multiply } = new WebAssembly.Instance(program).exports as Exports

let end = OUTPUTS + MOST_VECTORS * MOST_NUMBERS * OUTPUT_BYTES
memory.grow(Math.ceil(end / PAGE_BYTES))
let inputsThere = new Int16Array(memory.buffer)
let sums = new Int32Array(memory.buffer)

const filledUp = (count: number, to: number): number => Math.ceil(count / to) * to

/** Keeps a matrix for as long as the application runs. */
export function laid({ columns, weights, steps }: Matrix): Laid {
  const at = end
  const width = filledUp(columns, 8)
  end += filledUp(steps.length, 4) * width
  const missing = end - memory.buffer.byteLength
  if (missing > 0) {
    memory.grow(Math.ceil(missing / PAGE_BYTES))
    inputsThere = new Int16Array(memory.buffer)
    sums = new Int32Array(memory.buffer)
  }
  const bytes = new Int8Array(memory.buffer)
  for (let row = 0; row < steps.length; row++)
    bytes.set(weights.subarray(row * columns, (row + 1) * columns), at + row * width)
  return { columns, steps: steps.map((step) => step / INPUTS_TO_ONE), at }
}

function wholeOf(input: number): number {
  if (input > HIGHEST_INPUT) return HIGHEST_INPUT * INPUTS_TO_ONE
  if (input < -HIGHEST_INPUT) return -HIGHEST_INPUT * INPUTS_TO_ONE
  return Math.floor(input * INPUTS_TO_ONE + 0.5)
}

/** A matrix times each of some vectors, and a bias added to it: all at once, it is read only once. */
export function linearOfEach(
  { at, columns, steps }: Laid,
  bias: Float32Array,
  inputs: Float32Array[],
): Float32Array[] {
  const [width, height] = [filledUp(columns, 8), filledUp(steps.length, 4)]
  const outputs: Float32Array[] = []
  for (let start = 0; start < inputs.length; start += MOST_VECTORS) {
    const some = inputs.slice(start, start + MOST_VECTORS)
    for (const [place, input] of some.entries()) {
      const own = place * width
      for (let column = 0; column < columns; column++)
        inputsThere[own + column] = wholeOf(input[column]!)
      inputsThere.fill(0, own + columns, own + width)
    }
    multiply(at, 0, OUTPUTS, height, width, some.length)
    for (let place = 0; place < some.length; place++) {
      const own = OUTPUTS / OUTPUT_BYTES + place * height
      const output = new Float32Array(steps.length)
      for (let row = 0; row < steps.length; row++)
        output[row] = bias[row]! + sums[own + row]! * steps[row]!
      outputs.push(output)
    }
  }
  return outputs
}

export const linear = (matrix: Laid, bias: Float32Array, input: Float32Array): Float32Array =>
  linearOfEach(matrix, bias, [input])[0]!
