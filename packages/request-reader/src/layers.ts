import { type Laid, linear } from './multiplying.ts'

/** What belongs to each word of a text. */
export type Sequence = Float32Array[]

const sigmoid = (value: number): number => 1 / (1 + Math.exp(-value))

export type MemoryLayer = {
  fromInput: Laid
  inputBias: Laid
  fromState: Laid
  stateBias: Laid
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
