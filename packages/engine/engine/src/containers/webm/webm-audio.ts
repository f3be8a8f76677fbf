import type { AudioPacketFacts, ByteSpan } from '../sample-tables.ts'

export type AudioBlock = { time: number; duration?: number; frames: ByteSpan[] }

export type AudioTiming = {
  /** Nanoseconds per unit of block times. */
  timestampScale: number
  /** Nanoseconds of one frame, where the track says so. */
  defaultDuration?: number
}

const durationOf = (
  blocks: readonly AudioBlock[],
  index: number,
  { timestampScale, defaultDuration }: AudioTiming,
): number => {
  const block = blocks[index]!
  const next = blocks[index + 1]
  if (next) return next.time - block.time
  if (block.duration !== undefined) return block.duration
  if (defaultDuration) return (block.frames.length * defaultDuration) / timestampScale
  const previous = blocks[index - 1]
  return previous ? block.time - previous.time : 0
}

/** One packet per frame, in microseconds; the frames of a block share its time evenly. */
export const packetsOfBlocks = (
  unsorted: readonly AudioBlock[],
  timing: AudioTiming,
): AudioPacketFacts[] => {
  const blocks = unsorted.toSorted((a, b) => a.time - b.time)
  return blocks.flatMap((block, index) => {
    const duration = durationOf(blocks, index, timing)
    const count = block.frames.length
    const startOf = (frame: number): number =>
      Math.round(((block.time + (duration * frame) / count) * timing.timestampScale) / 1000)
    return block.frames.map((segment, frame) => ({
      segments: [segment],
      cts: startOf(frame),
      duration: startOf(frame + 1) - startOf(frame),
    }))
  })
}
