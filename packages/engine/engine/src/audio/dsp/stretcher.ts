import { append, emptyChannels, endOf, MOST_OUTPUT_FRAMES, releaseBefore } from './source-frames.ts'
import type { Channels, SourceFrames } from './source-frames.ts'

/**
 * Changes the speed of sound and keeps its pitch: overlapping pieces of the source are laid one after
 * another, each taken where its wave continues the one before best.
 */

const SMALLEST_HOP = 16
/** Comparing every fourth frame of a hop finds the same place in a quarter of the time. */
const COMPARED_STEP = 4
const SMALLEST_ENERGY = 1e-20

export type Stretcher = {
  /** Source frames used per output frame. */
  speed: number
  hop: number
  search: number
  outputFrames: number
  pending: SourceFrames
  nextOutput: number
  /** What followed the last piece in the source. */
  previous?: Channels
}

export const createStretcher = (
  rate: number,
  channels: number,
  speed: number,
  outputFrames: number,
): Stretcher => ({
  speed,
  hop: Math.max(SMALLEST_HOP, Math.round(rate * 0.01)),
  search: Math.round(rate * 0.005),
  outputFrames,
  pending: { channels: emptyChannels(channels, 0), start: 0 },
  nextOutput: 0,
})

/** The compared frames of all channels in one row, so that the search reads memory in order. */
const interleave = (channels: readonly Float32Array[]): Float32Array => {
  const count = channels.length
  const row = new Float32Array(channels[0]!.length * count)
  channels.forEach((samples, channel) => {
    for (let frame = 0; frame < samples.length; frame += 1) {
      row[frame * count + channel] = samples[frame]!
    }
  })
  return row
}

const energyOf = (row: Float32Array, hop: number, channels: number): number => {
  let energy = 0
  for (let frame = 0; frame < hop; frame += COMPARED_STEP) {
    for (let channel = 0; channel < channels; channel += 1) {
      energy += row[frame * channels + channel]! ** 2
    }
  }
  return energy
}

const findContinuation = (
  state: Stretcher,
  row: Float32Array,
  tail: Float32Array,
  nominal: number,
): number => {
  const { hop, search, pending } = state
  const channels = pending.channels.length
  const first = Math.max(pending.start, nominal - search)
  const last = Math.min(endOf(pending) - 2 * hop, nominal + search)
  const tailEnergy = energyOf(tail, hop, channels)
  let best = Math.max(pending.start, nominal)
  let bestScore = -Infinity
  for (let candidate = first; candidate <= last; candidate += 1) {
    const start = (candidate - pending.start) * channels
    let likeness = 0
    let energy = 0
    for (let frame = 0; frame < hop; frame += COMPARED_STEP) {
      for (let channel = 0; channel < channels; channel += 1) {
        const place = frame * channels + channel
        const sample = row[start + place]!
        likeness += tail[place]! * sample
        energy += sample * sample
      }
    }
    const score = likeness / Math.sqrt(Math.max(SMALLEST_ENERGY, energy * tailEnergy))
    if (score > bestScore) {
      best = candidate
      bestScore = score
    }
  }
  return best
}

const piecesFrom = ({ pending, hop }: Stretcher, start: number): Channels =>
  pending.channels.map((samples) => {
    const piece = new Float32Array(hop)
    const from = start - pending.start
    piece.set(samples.subarray(from, from + hop))
    return piece
  })

const emit = (state: Stretcher, start: number, outputs: Channels, at: number): number => {
  const { hop, previous } = state
  const count = Math.min(hop, outputs[0]!.length - at)
  piecesFrom(state, start).forEach((piece, channel) => {
    const output = outputs[channel]!
    const tail = previous?.[channel]
    for (let frame = 0; frame < count; frame += 1) {
      const weight = frame / hop
      output[at + frame] = tail
        ? tail[frame]! * (1 - weight) + piece[frame]! * weight
        : piece[frame]!
    }
  })
  state.previous = piecesFrom(state, start + hop)
  return count
}

/**
 * Adds source frames and gives the output frames that they allow, at most a batch at a time: call
 * again without frames for more. A final call takes everything past the source as silence.
 */
export function* stretchAudio(
  state: Stretcher,
  channels: readonly Float32Array[],
  isFinal: boolean,
): Generator<void, Channels> {
  append(state.pending, channels)
  const { hop, search, speed, pending } = state
  const sourceEnd = endOf(pending)
  const row = interleave(pending.channels)
  const remaining = state.outputFrames - state.nextOutput
  // The next piece goes on where a whole hop ends, so only the last one may be cut short.
  const wholeHops = MOST_OUTPUT_FRAMES - (MOST_OUTPUT_FRAMES % hop)
  const most = Math.min(remaining, wholeHops)
  const outputs = emptyChannels(pending.channels.length, Math.max(0, most))
  let filled = 0
  while (filled < most) {
    const nominal = Math.round(state.nextOutput * speed)
    if (!isFinal && nominal + search + 2 * hop > sourceEnd) break
    const start = state.previous
      ? findContinuation(state, row, interleave(state.previous), nominal)
      : nominal
    const count = emit(state, start, outputs, filled)
    filled += count
    state.nextOutput += count
    yield
  }
  const released = Math.min(sourceEnd, Math.round(state.nextOutput * speed) - search)
  releaseBefore(pending, released)
  return outputs.map((output) => output.slice(0, filled))
}
