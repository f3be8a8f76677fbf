import { type Laid, linear, linearOfEach } from './multiplying.ts'

/** What belongs to each word of a text. */
export type Sequence = Float32Array[]

const [REACH, STEPS] = [12, 128]
const SIGMOIDS = Float32Array.from(
  { length: 2 * REACH * STEPS + 2 },
  (_, at) => 1 / (1 + Math.exp(REACH - at / STEPS)),
)

/** Between two that are known: computing each takes longer than all else in a network. */
export function sigmoid(value: number): number {
  const place = (Math.max(-REACH, Math.min(REACH, value)) + REACH) * STEPS
  const at = place | 0
  const before = SIGMOIDS[at]!
  return before + (place - at) * (SIGMOIDS[at + 1]! - before)
}

export const tanh = (value: number): number => 2 * sigmoid(2 * value) - 1

export type MemoryLayer = { fromInput: Laid; fromState: Laid; bias: Float32Array }

/** A long short-term memory that reads in one direction. */
function remembered({ fromInput, fromState, bias }: MemoryLayer, inputs: Sequence): Sequence {
  const size = fromState.columns
  const cell = new Float32Array(size)
  let state = new Float32Array(size)
  return linearOfEach(fromInput, bias, inputs).map((told) => {
    const gates = linear(fromState, told, state)
    state = new Float32Array(size)
    for (let at = 0; at < size; at++) {
      const kept = sigmoid(gates[size + at]!) * cell[at]!
      cell[at] = kept + sigmoid(gates[at]!) * tanh(gates[2 * size + at]!)
      state[at] = sigmoid(gates[3 * size + at]!) * tanh(cell[at]!)
    }
    return state
  })
}

export function joined(left: Float32Array, right: Float32Array): Float32Array {
  const both = new Float32Array(left.length + right.length)
  both.set(left)
  both.set(right, left.length)
  return both
}

/** What stands before each word, beside what stands behind it. */
export function rememberedBothWays(
  forwards: MemoryLayer,
  backwards: MemoryLayer,
  inputs: Sequence,
): Sequence {
  const before = remembered(forwards, inputs)
  const behind = remembered(backwards, inputs.toReversed()).toReversed()
  return before.map((state, at) => joined(state, behind[at]!))
}

export function softmax(scores: Float32Array): number[] {
  const highest = Math.max(...scores)
  const shares = Array.from(scores, (score) => Math.exp(score - highest))
  const sum = shares.reduce((total, share) => total + share, 0)
  return shares.map((share) => share / sum)
}
