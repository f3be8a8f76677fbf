/** Weights of a layer, row by row, as they come from training. */
export type Matrix = { rows: number; columns: number; values: Float32Array }

/** What belongs to each word of a text. */
export type Sequence = Float32Array[]

const sigmoid = (value: number): number => 1 / (1 + Math.exp(-value))

/** Four rows at a time: each number of the input that is fetched then serves four times. */
export function linear({ rows, columns, values }: Matrix, bias: Matrix, input: Float32Array) {
  const output = Float32Array.from(bias.values)
  const whole = rows - (rows % 4)
  for (let row = 0; row < whole; row += 4) {
    const first = row * columns
    const second = first + columns
    const third = second + columns
    const fourth = third + columns
    let sum1 = 0
    let sum2 = 0
    let sum3 = 0
    let sum4 = 0
    for (let column = 0; column < columns; column++) {
      const value = input[column]!
      sum1 += values[first + column]! * value
      sum2 += values[second + column]! * value
      sum3 += values[third + column]! * value
      sum4 += values[fourth + column]! * value
    }
    output[row]! += sum1
    output[row + 1]! += sum2
    output[row + 2]! += sum3
    output[row + 3]! += sum4
  }
  for (let row = whole; row < rows; row++)
    for (let column = 0; column < columns; column++)
      output[row]! += values[row * columns + column]! * input[column]!
  return output
}

export type MemoryLayer = {
  fromInput: Matrix
  inputBias: Matrix
  fromState: Matrix
  stateBias: Matrix
}

/** A long short-term memory that reads in one direction. */
function remembered(layer: MemoryLayer, inputs: Sequence): Sequence {
  const size = layer.fromState.columns
  let state = new Float32Array(size)
  const cell = new Float32Array(size)
  return inputs.map((input) => {
    const gates = linear(layer.fromInput, layer.inputBias, input)
    const recalled = linear(layer.fromState, layer.stateBias, state)
    state = new Float32Array(size)
    for (let at = 0; at < size; at++) {
      const gateAt = (gate: number): number =>
        gates[gate * size + at]! + recalled[gate * size + at]!
      cell[at] = sigmoid(gateAt(1)) * cell[at]! + sigmoid(gateAt(0)) * Math.tanh(gateAt(2))
      state[at] = sigmoid(gateAt(3)) * Math.tanh(cell[at]!)
    }
    return state
  })
}
/** What stands before each word, beside what stands behind it. */
export function rememberedBothWays(
  forwards: MemoryLayer,
  backwards: MemoryLayer,
  inputs: Sequence,
): Sequence {
  const before = remembered(forwards, inputs)
  const behind = remembered(backwards, inputs.toReversed()).toReversed()
  return before.map((state, at) => Float32Array.from([...state, ...behind[at]!]))
}

export function softmax(scores: Float32Array): number[] {
  const highest = Math.max(...scores)
  const shares = Array.from(scores, (score) => Math.exp(score - highest))
  const sum = shares.reduce((total, share) => total + share, 0)
  return shares.map((share) => share / sum)
}
