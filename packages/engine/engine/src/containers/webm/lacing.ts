/*
 * Splits a laced WebM audio block into the byte spans of its frames. `isLaced` has to be asked
 * first: `readLacedFrames` takes any mode but Xiph and fixed for EBML lacing, an unlaced block's 0
 * included. The size readers give all sizes but the last, which is whatever remains of the block.
 */
import type { ByteSpan } from '../sample-tables.ts'
import { readHeaderFields } from './blocks.ts'
import type { Block } from './blocks.ts'
import { readEbmlNumber } from './element-reader.ts'
import type { ElementReader } from './element-reader.ts'

/** Several sound frames in one block, with their sizes before them. */

const XIPH = 1
const FIXED = 2

/** A lace header: a count, then at most 255 sizes of at most 8 bytes or a run of 255s. */
const MOST_HEADER_BYTES = 65_536

type Sizes = { sizes: number[]; headerBytes: number }

const readXiphSizes = (view: DataView, count: number): Sizes => {
  const sizes: number[] = []
  // Byte 0 is the frame count, which `readSizes` has already read.
  let at = 1
  while (sizes.length < count - 1) {
    let size = 0
    let byte: number
    // A byte of 255 says that the size goes on, so 255, 255, 10 is 520, and a size of exactly 255
    // needs a 0 after it.
    do {
      byte = view.getUint8(at)
      size += byte
      at += 1
    } while (byte === 255)
    sizes.push(size)
  }
  return { sizes, headerBytes: at }
}

const readEbmlSizes = (view: DataView, count: number, offset: number): Sizes => {
  const sizes: number[] = []
  let at = 1
  while (sizes.length < count - 1) {
    // The shift depends on the number's length: 63 for one byte, 8191 for two. After a frame of
    // 500 bytes, a one-byte value of 64 means 501.
    const { value, length } = readEbmlNumber(view, at, offset + at)
    const previous = sizes.at(-1)
    // All but the first are differences, shifted so that they are never negative in the file.
    sizes.push(previous === undefined ? value : previous + value - (2 ** (7 * length - 1) - 1))
    at += length
  }
  return { sizes, headerBytes: at }
}

const fixedSizes = (block: Block, count: number): Sizes => {
  // Less the count byte. With 401 bytes and 4 frames, 400 divide into 100 each, and three sizes
  // are given.
  const bytes = block.end - block.data - 1
  if (bytes % count !== 0) {
    throw new Error(
      `WebM audio block at ${block.data} has fixed lacing over ${bytes} bytes, not a multiple of ${count} frames`,
    )
  }
  return { sizes: Array.from({ length: count - 1 }, () => bytes / count), headerBytes: 1 }
}

const readSizes = (block: Block, lacing: number, view: DataView): Sizes => {
  // The file stores one less than the number of frames.
  const count = view.getUint8(0) + 1
  if (lacing === FIXED) return fixedSizes(block, count)
  return lacing === XIPH ? readXiphSizes(view, count) : readEbmlSizes(view, count, block.data)
}

const lacingOf = ({ flags }: Block): number => (flags >> 1) & 3

export const isLaced = (block: Block): boolean => lacingOf(block) !== 0

export const readLacedFrames = async (reader: ElementReader, block: Block): Promise<ByteSpan[]> => {
  const lacing = lacingOf(block)
  const length = block.end - block.data
  const headerBytes = Math.min(length, MOST_HEADER_BYTES)
  await reader.load(block.data, headerBytes)
  const view = reader.view(block.data, headerBytes)
  const { sizes, headerBytes: used } = readHeaderFields(block.data, () =>
    readSizes(block, lacing, view),
  )
  const rest = length - used - sizes.reduce((sum, size) => sum + size, 0)
  // A negative size is looked for by itself, since larger ones could make up for it in the sum.
  if (rest < 0 || sizes.some((size) => size < 0)) {
    throw new Error(`WebM audio block at ${block.data} has lace sizes past its end`)
  }
  // Frames lie back to back, so each begins where the one before it ends.
  let offset = block.data + used
  return [...sizes, rest].map((size) => {
    const frame = { offset, size }
    offset += size
    return frame
  })
}
