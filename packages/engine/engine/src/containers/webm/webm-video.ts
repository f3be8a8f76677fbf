/*
 * Collects the picture frames of a WebM file as rows and works out their timing once the last
 * block is in. Frames are checked as they arrive, but times and missing durations depend on
 * neighbouring frames and so wait for finish. Rows keep their places throughout; the order of
 * display is a separate list of row numbers.
 */
import { createSampleColumns } from '../sample-columns.ts'
import type { SampleColumns, SampleColumnsBuilder } from '../sample-columns.ts'
import { ALPHA_SAMPLE_BYTES } from '../sample-tables.ts'
import type { AlphaSampleTable, ByteSpan } from '../sample-tables.ts'
import type { Block } from './blocks.ts'

export type VideoBlock = {
  block: Block
  time: number
  duration?: number
  isKeyframe: boolean
  alpha?: ByteSpan
}

/** The frames of the picture, block by block as they come. */
export type VideoFrames = {
  add(frame: VideoBlock): void
  count(): number
  finish(): { samples: SampleColumns; alpha?: AlphaSampleTable }
}

/**
 * Covers both lacing bits, so each of the three kinds, 0x02, 0x04 and 0x06, is refused.
 */
const LACING_FLAGS = 0x06
const INVISIBLE_FLAG = 0x08
/** Stands for a duration that the blocks do not give. */
const UNTIL_NEXT = 0xffff_ffff

const recordWebmVideoBlock = (
  columns: SampleColumnsBuilder,
  { block, time, duration, isKeyframe }: VideoBlock,
): void => {
  const subject = `WebM video block at ${block.data}`
  if (block.flags & LACING_FLAGS) {
    throw new Error(`${subject} is laced; a video block holds one frame`)
  }
  if (block.flags & INVISIBLE_FLAG) {
    throw new Error(
      `${subject} is invisible (a VP8 alternate reference frame stored on its own), which is not supported`,
    )
  }
  // A block's time is a signed offset from its cluster, so the sum can fall below 0.
  if (time < 0) throw new Error(`${subject} has a negative timestamp ${time}`)
  columns.add(block.data, block.end - block.data, time, duration ?? UNTIL_NEXT, isKeyframe)
}

const alphaTableOf = (
  alphas: ReadonlyMap<number, ByteSpan>,
  length: number,
): AlphaSampleTable | undefined => {
  if (alphas.size === 0) return undefined
  // One row per frame, with the offset in the first 8 bytes and the size in the next 4. Frames
  // without an alpha picture keep a row of zeros.
  const view = new DataView(new ArrayBuffer(length * ALPHA_SAMPLE_BYTES))
  for (const [sample, { offset, size }] of alphas) {
    view.setBigUint64(sample * ALPHA_SAMPLE_BYTES, BigInt(offset), true)
    view.setUint32(sample * ALPHA_SAMPLE_BYTES + 8, size, true)
  }
  return { view, length }
}

/** When a camera stutters, two frames share a unit of time: the later one takes the next free unit. */
const withOwnTimes = (times: Float64Array, order: Uint32Array): Float64Array => {
  const own = times.slice()
  for (let place = 1; place < order.length; place += 1) {
    const [before, number] = [order[place - 1]!, order[place]!]
    // The frame before already has its final time here, so a shift carries on: 33, 33, 34, 34
    // becomes 33, 34, 35, 36.
    own[number] = Math.max(own[number]!, own[before]! + 1)
  }
  return own
}

/** A frame without a duration lasts until the next one is shown, the last as long as the one before. */
const withTiming = (samples: SampleColumns): SampleColumns => {
  const { length } = samples
  const durations = samples.durations.slice()
  const order = Uint32Array.from({ length }, (_, index) => index)
  // Equal times fall back to the row number, so frames that share a time keep their file order.
  order.sort((a, b) => samples.times[a]! - samples.times[b]! || a - b)
  const times = withOwnTimes(samples.times, order)
  order.forEach((number, place) => {
    if (durations[number] !== UNTIL_NEXT) return
    const isLast = place + 1 === length
    // The last frame measures the gap behind it instead of the one ahead. A single frame has
    // neither and gets a duration of 0.
    const [from, to] = isLast ? [order[place - 1], number] : [number, order[place + 1]]
    durations[number] = from === undefined ? 0 : times[to!]! - times[from]!
  })
  return { ...samples, times, durations }
}

export const createVideoFrames = (): VideoFrames => {
  const columns = createSampleColumns(0)
  const alphas = new Map<number, ByteSpan>()
  return {
    add(frame) {
      // Must come before the row is added, while the length is still the number of this frame's
      // row.
      if (frame.alpha) alphas.set(columns.length, frame.alpha)
      recordWebmVideoBlock(columns, frame)
    },
    count: () => columns.length,
    finish() {
      const listed = columns.finish()
      if (listed.length === 0) throw new Error('WebM video has no frames')
      if (listed.keyframes[0] !== 1) {
        throw new Error('Expected the first WebM video frame to be a keyframe')
      }
      return { samples: withTiming(listed), alpha: alphaTableOf(alphas, listed.length) }
    },
  }
}
