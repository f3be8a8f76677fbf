import { findContinuation } from './find-continuation.ts'
import { append, emptyChannels, endOf, MOST_OUTPUT_FRAMES, releaseBefore } from './source-frames.ts'
import type { Channels, SourceFrames } from './source-frames.ts'

/**
 * Changes the speed of sound and keeps its pitch: overlapping pieces of the source are laid one after
 * another, each taken where its wave continues the one before best.
 */

const SMALLEST_HOP = 16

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

const segmentStart = ({ pending, previous, hop, search }: Stretcher, nominal: number): number => {
  const first = Math.max(pending.start, nominal - search)
  const last = Math.min(endOf(pending) - 2 * hop, nominal + search)
  if (!previous) return nominal
  if (last < first) return Math.max(pending.start, nominal)
  return findContinuation(pending, previous, first, last)
}

const piecesFrom = ({ pending, hop }: Stretcher, start: number): Channels =>
  pending.channels.map((samples) => {
    const from = start - pending.start
    const piece = samples.slice(from, from + hop)
    if (piece.length === hop) return piece
    const padded = new Float32Array(hop)
    padded.set(piece)
    return padded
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

/** What the source frames so far allow: whole hops, but for the last one of all. */
const countOutputs = (state: Stretcher, isFinal: boolean): number => {
  const { hop, search, speed, pending, nextOutput, outputFrames } = state
  // The next piece goes on where a whole hop ends, so only the last one may be cut short.
  const wholeHops = MOST_OUTPUT_FRAMES - (MOST_OUTPUT_FRAMES % hop)
  const most = Math.max(0, Math.min(outputFrames - nextOutput, wholeHops))
  if (isFinal) return most
  const lastStart = endOf(pending) - 2 * hop - search
  let count = 0
  while (count < most && Math.round((nextOutput + count) * speed) <= lastStart) count += hop
  return Math.min(count, most)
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
  const { search, speed, pending } = state
  const count = countOutputs(state, isFinal)
  const outputs = emptyChannels(pending.channels.length, count)
  let filled = 0
  while (filled < count) {
    const nominal = Math.round(state.nextOutput * speed)
    const emitted = emit(state, segmentStart(state, nominal), outputs, filled)
    filled += emitted
    state.nextOutput += emitted
    yield
  }
  const released = Math.min(endOf(pending), Math.round(state.nextOutput * speed) - search)
  releaseBefore(pending, released)
  return outputs
}
