import { append, emptyChannels, endOf, MOST_OUTPUT_FRAMES, releaseBefore } from './source-frames.ts'
import type { Channels, SourceFrames } from './source-frames.ts'

const PHASES = 512
const TAPS = 32
/** The tap that lies on the source position when the phase is 0. */
const CENTRE = 15
const PAUSE_FRAMES = 1024

export type Resampler = {
  sourceRate: number
  targetRate: number
  /** All that this state will ever give. */
  outputFrames: number
  kernel: Float32Array
  pending: SourceFrames
  nextOutput: number
}

const tapAt = (x: number, ratio: number): number => {
  if (ratio === 1 && Number.isInteger(x)) return x === 0 ? 1 : 0
  if (x === 0) return ratio
  const window = 0.42 + 0.5 * Math.cos((Math.PI * x) / 16) + 0.08 * Math.cos((2 * Math.PI * x) / 16)
  return ((ratio * Math.sin(Math.PI * ratio * x)) / (Math.PI * ratio * x)) * window
}

/** For each fraction of a frame, the weights of the source frames around it. */
const createKernel = (ratio: number): Float32Array => {
  const kernel = new Float32Array(PHASES * TAPS)
  for (let phase = 0; phase < PHASES; phase += 1) {
    const taps = Array.from({ length: TAPS }, (_, tap) =>
      tapAt(tap - CENTRE - phase / PHASES, ratio),
    )
    const sum = taps.reduce((total, tap) => total + tap, 0)
    taps.forEach((tap, index) => {
      kernel[phase * TAPS + index] = tap / sum
    })
  }
  return kernel
}

/** The one for every source whose rate is not above the output's. */
let plainKernel: Float32Array | undefined

const kernelOf = (ratio: number): Float32Array =>
  ratio === 1 ? (plainKernel ??= createKernel(1)) : createKernel(ratio)

export const createResampler = (options: {
  /** May be fractional: a decoded rate times a speed. */
  sourceRate: number
  targetRate: number
  channels: number
  outputFrames: number
}): Resampler => {
  const { sourceRate, targetRate, channels, outputFrames } = options
  return {
    sourceRate,
    targetRate,
    outputFrames,
    kernel: kernelOf(Math.min(1, targetRate / sourceRate)),
    pending: { channels: emptyChannels(channels, 0), start: 0 },
    nextOutput: 0,
  }
}

const countOutputs = (state: Resampler, isFinal: boolean): number => {
  const { sourceRate, targetRate, nextOutput, outputFrames, pending } = state
  const most = Math.min(outputFrames - nextOutput, MOST_OUTPUT_FRAMES)
  if (isFinal) return Math.max(0, most)
  const reachable = Math.ceil(((endOf(pending) - 16) * targetRate) / sourceRate) - nextOutput
  let count = Math.max(0, Math.min(most, reachable + 1))
  const lastPosition = (): number =>
    Math.floor(((nextOutput + count - 1) * sourceRate) / targetRate)
  while (count > 0 && lastPosition() + 16 >= endOf(pending)) count -= 1
  return count
}

const sampleAt = (state: Resampler, output: number, source: Float32Array): number => {
  const position = (output * state.sourceRate) / state.targetRate
  let frame = Math.floor(position)
  let phase = Math.round((position - frame) * PHASES)
  if (phase === PHASES) {
    phase = 0
    frame += 1
  }
  const { kernel, pending } = state
  const first = frame - CENTRE - pending.start
  if (first < 0 && first + pending.start >= 0) {
    throw new Error(`Resampler source frame ${first + pending.start} was already released`)
  }
  const from = Math.max(0, -first)
  const to = Math.min(TAPS, source.length - first)
  let value = 0
  for (let tap = from; tap < to; tap += 1)
    value += source[first + tap]! * kernel[phase * TAPS + tap]!
  return value
}

/** Computes the output frames from `start` to `end` of this call for one channel. */
const fillOutput = (
  state: Resampler,
  source: Float32Array,
  output: Float32Array,
  start: number,
  end: number,
): void => {
  const { sourceRate, targetRate, pending, nextOutput } = state
  if (sourceRate === targetRate) {
    // At whole frames the kernel only copies.
    const offset = nextOutput - pending.start
    output.set(source.subarray(offset + start, offset + end), start)
    return
  }
  for (let frame = start; frame < end; frame += 1) {
    output[frame] = sampleAt(state, nextOutput + frame, source)
  }
}

/**
 * Adds source frames and gives the output frames that they allow, at most a batch at a time: call
 * again without frames for more. A final call takes everything past the source as silence.
 */
export function* resampleAudio(
  state: Resampler,
  channels: readonly Float32Array[],
  isFinal: boolean,
): Generator<void, Channels> {
  append(state.pending, channels)
  const count = countOutputs(state, isFinal)
  const outputs = emptyChannels(state.pending.channels.length, count)
  for (let start = 0; start < count; start += PAUSE_FRAMES) {
    const end = Math.min(count, start + PAUSE_FRAMES)
    state.pending.channels.forEach((source, channel) => {
      fillOutput(state, source, outputs[channel]!, start, end)
    })
    yield
  }
  state.nextOutput += count
  const nextPosition = Math.floor((state.nextOutput * state.sourceRate) / state.targetRate)
  releaseBefore(state.pending, nextPosition - CENTRE)
  return outputs
}
