import { createPauses } from '../../tasks/index.ts'
import type { AudioPacketFacts, ByteSpan } from '../sample-tables.ts'

export type AudioBlock = { time: number; duration?: number; frames: ByteSpan[] }

export type AudioTiming = {
  /** Nanoseconds per unit of block times. */
  timestampScale: number
  /** Nanoseconds of one frame, where the track says so. */
  defaultDuration?: number
}

/** Looking at the clock takes longer than a block. */
const BLOCKS_PER_PAUSE = 1000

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
export const packetsOfBlocks = async (
  unsorted: readonly AudioBlock[],
  timing: AudioTiming,
): Promise<AudioPacketFacts[]> => {
  const pauseIfDue = createPauses()
  await pauseIfDue()
  const blocks = unsorted.toSorted((a, b) => a.time - b.time)
  const packets: AudioPacketFacts[] = []
  for (const [index, { time, frames }] of blocks.entries()) {
    const duration = durationOf(blocks, index, timing)
    const startOf = (frame: number): number =>
      Math.round(((time + (duration * frame) / frames.length) * timing.timestampScale) / 1000)
    frames.forEach((segment, frame) => {
      const cts = startOf(frame)
      packets.push({ segments: [segment], cts, duration: startOf(frame + 1) - cts })
    })
    if (index % BLOCKS_PER_PAUSE === 0) await pauseIfDue()
  }
  return packets
}
