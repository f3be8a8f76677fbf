import { emptyChannels } from './source-frames.ts'
import type { Channels } from './source-frames.ts'

/** Left, right, centre, low frequencies, surround left and right. */
const SURROUND = 6
/** The same with two more behind or beside them. */
const WIDE_SURROUND = 8
const HALF_POWER = Math.SQRT1_2

/** For each output channel, the weight of each source channel. */
type Weights = readonly (readonly number[])[]

const MIXES: Record<string, Weights> = {
  '1>2': [[1], [1]],
  '2>1': [[0.5, 0.5]],
  '4>2': [
    [0.5, 0, 0.5, 0],
    [0, 0.5, 0, 0.5],
  ],
  '4>1': [[0.25, 0.25, 0.25, 0.25]],
  [`${SURROUND}>2`]: [
    [1, 0, HALF_POWER, 0, HALF_POWER, 0],
    [0, 1, HALF_POWER, 0, 0, HALF_POWER],
  ],
  [`${SURROUND}>1`]: [[HALF_POWER, HALF_POWER, 1, 0, 0.5, 0.5]],
  [`${WIDE_SURROUND}>2`]: [
    [1, 0, HALF_POWER, 0, HALF_POWER, 0, HALF_POWER, 0],
    [0, 1, HALF_POWER, 0, 0, HALF_POWER, 0, HALF_POWER],
  ],
  [`${WIDE_SURROUND}>1`]: [[HALF_POWER, HALF_POWER, 1, 0, 0.5, 0.5, 0.5, 0.5]],
}

const oneToOne = (from: number, to: number): Weights =>
  Array.from({ length: Math.min(from, to) }, (_, channel) =>
    Array.from({ length: from }, (__, source) => (source === channel ? 1 : 0)),
  )

/** Adds sound to what the destination already holds, each frame with its own gain. */
export const mixChannels = (
  destination: readonly Float32Array[],
  destinationOffset: number,
  source: readonly Float32Array[],
  sourceOffset: number,
  gains: Float32Array,
): void => {
  const layout = `${source.length}>${destination.length}`
  const weights = MIXES[layout] ?? oneToOne(source.length, destination.length)
  weights.forEach((row, channel) => {
    const output = destination[channel]!
    row.forEach((weight, sourceChannel) => {
      if (weight === 0) return
      const input = source[sourceChannel]!
      for (let frame = 0; frame < gains.length; frame += 1) {
        const at = destinationOffset + frame
        output[at] = output[at]! + input[sourceOffset + frame]! * weight * gains[frame]!
      }
    })
  })
}

/** Web Audio mixes up to six channels by itself; of eight it would play the first two. */
export const playedChannelCount = (channels: number): number =>
  channels === WIDE_SURROUND ? 2 : channels

export const playedChannelsOf = (channels: Channels): Channels => {
  const count = playedChannelCount(channels.length)
  if (count === channels.length) return channels
  const played = emptyChannels(count, channels[0]!.length)
  mixChannels(played, 0, channels, 0, new Float32Array(channels[0]!.length).fill(1))
  return played
}
