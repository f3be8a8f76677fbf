import { createPauses } from '../../tasks/index.ts'
import type { AudioPacketFacts, ByteSpan } from '../sample-tables.ts'
import type { Block } from './blocks.ts'
import type { ElementReader } from './element-reader.ts'
import { isLaced, readLacedFrames } from './lacing.ts'

type AudioBlock = { time: number; duration?: number; frames: ByteSpan[] }

export type AudioTiming = {
  /** Nanoseconds per unit of block times. */
  timestampScale: number
  /** Nanoseconds of one frame, where the track says so. */
  defaultDuration?: number
}

/** The frames of the sound, block by block as they come. */
export type AudioFrames = {
  /** Gives something to wait for only where the block has to be read for it. */
  add(block: Block, time: number, duration?: number): Promise<void> | undefined
  finish(timing: AudioTiming): Promise<AudioPacketFacts[]>
}

/** More than a day of sound. */
const MOST_FRAMES = 5_000_000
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
const packetsOfBlocks = async (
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

export const createAudioFrames = (reader: ElementReader): AudioFrames => {
  const blocks: AudioBlock[] = []
  let frameCount = 0

  const addFrames = (frames: ByteSpan[], time: number, duration?: number): void => {
    frameCount += frames.length
    if (frameCount > MOST_FRAMES) {
      throw new Error(`More than ${MOST_FRAMES} sound frames in one WebM track`)
    }
    blocks.push({ time, duration, frames })
  }

  return {
    add(block, time, duration) {
      if (isLaced(block)) {
        return readLacedFrames(reader, block).then((frames) => addFrames(frames, time, duration))
      }
      addFrames([{ offset: block.data, size: block.end - block.data }], time, duration)
      return undefined
    },
    finish: (timing) => packetsOfBlocks(blocks, timing),
  }
}
