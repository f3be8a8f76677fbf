/** Sound as it is processed: 32-bit floats, an array for each channel. */
export type Channels = Float32Array<ArrayBuffer>[]

/** Frames that a computation still needs, by their number in the source. */
export type SourceFrames = {
  channels: Channels
  /** The source number of the first frame held. */
  start: number
}

/**
 * No call gives more frames than this. A picture that goes on long after its sound would otherwise
 * be followed by all its silence in one piece.
 */
export const MOST_OUTPUT_FRAMES = 20_480

export const emptyChannels = (count: number, frames: number): Channels =>
  Array.from({ length: count }, () => new Float32Array(frames))

export const endOf = ({ channels, start }: SourceFrames): number => start + channels[0]!.length

/** The pieces one after the other. */
export const joinChannels = (count: number, pieces: readonly (readonly Float32Array[])[]) => {
  const frames = pieces.reduce((sum, [first]) => sum + first!.length, 0)
  const joined = emptyChannels(count, frames)
  joined.forEach((samples, channel) => {
    let at = 0
    for (const piece of pieces) {
      samples.set(piece[channel]!, at)
      at += piece[channel]!.length
    }
  })
  return joined
}

export const append = (frames: SourceFrames, added: readonly Float32Array[]): void => {
  if (!added[0]?.length) return
  frames.channels = joinChannels(added.length, [frames.channels, added])
}

export const releaseBefore = (frames: SourceFrames, frame: number): void => {
  const count = Math.min(frame - frames.start, frames.channels[0]!.length)
  if (count <= 0) return
  frames.channels = frames.channels.map((held) => held.slice(count))
  frames.start += count
}
