/*
 * Reads the headers of WebM blocks, standing alone or in a group, and tells where their frame data
 * lies without loading it. `loadBlock` has to finish before `readBlock`, which reads from the
 * reader's window without a wait; `readBlockGroup` does both and adds what the elements around the
 * block say.
 */
import type { ByteSpan } from '../sample-tables.ts'
import { WEBM_ELEMENT_IDS as ID } from './element-ids.ts'
import { readEbmlNumber } from './element-reader.ts'
import type { ElementReader, SizedElement } from './element-reader.ts'

export type Block = {
  trackNumber: number
  /** Relative to the cluster. */
  time: number
  /**
   * Kept as the raw byte; the lacing mode is in bits 1 and 2.
   */
  flags: number
  /** Where the frame data begins and ends. */
  data: number
  end: number
}

export type GroupedBlock = {
  block: Block
  duration?: number
  isKeyframe: boolean
  alpha?: ByteSpan
}

/**
 * A track number of up to 8 bytes, 2 bytes of time and 1 of flags.
 */
const LONGEST_BLOCK_HEADER = 11
const ALPHA_ADDITION = 1

const headerBytesOf = ({ data, end }: SizedElement): number =>
  Math.min(LONGEST_BLOCK_HEADER, end - data)

/** Gives nothing to wait for when the block can be read at once. */
export const loadBlock = (
  reader: ElementReader,
  element: SizedElement,
): Promise<void> | undefined => reader.load(element.data, headerBytesOf(element))

/** Reads what stands before the frames of a block, which may be too short for it. */
export const readHeaderFields = <Fields>(blockOffset: number, read: () => Fields): Fields => {
  try {
    return read()
  } catch (error) {
    // A `DataView` throws this when read past its end; other errors, such as an invalid track
    // number, pass through as they are.
    if (!(error instanceof RangeError)) throw error
    throw new Error(`WebM block at ${blockOffset} ends inside its header`, { cause: error })
  }
}

/** Of a block that is loaded. */
export const readBlock = (reader: ElementReader, element: SizedElement): Block => {
  const { data, end } = element
  const view = reader.view(data, headerBytesOf(element))
  return readHeaderFields(data, () => {
    // The track number's length shifts all that follows: if it takes 1 byte, the signed time is at
    // 1, the flags at 3 and the data at 4.
    const track = readEbmlNumber(view, 0, data)
    return {
      trackNumber: track.value,
      time: view.getInt16(track.length),
      flags: view.getUint8(track.length + 2),
      data: data + track.length + 3,
      end,
    }
  })
}

const readAlpha = async (
  reader: ElementReader,
  additions: SizedElement,
): Promise<ByteSpan | undefined> => {
  let alpha: ByteSpan | undefined
  for await (const more of reader.children(additions, 'block addition')) {
    if (more.id !== ID.blockMore) continue
    // Holds where the file gives no id. The id may also stand after the content, so the two are
    // compared only once all fields are read.
    let id = ALPHA_ADDITION
    let content: SizedElement | undefined
    for await (const field of reader.children(more, 'block addition')) {
      if (field.id === ID.blockAddId) id = await reader.integer(field)
      if (field.id === ID.blockAdditional) content = field
    }
    if (content && id === ALPHA_ADDITION) {
      alpha = { offset: content.data, size: content.end - content.data }
    }
  }
  return alpha
}

export const readBlockGroup = async (
  reader: ElementReader,
  group: SizedElement,
): Promise<GroupedBlock> => {
  let block: Block | undefined
  let duration: number | undefined
  // A block in a group has no keyframe flag that is read here; it counts as a keyframe until a
  // reference to another block turns up.
  let isKeyframe = true
  let alpha: ByteSpan | undefined
  for await (const child of reader.children(group, 'block group element')) {
    if (child.id === ID.block) {
      await loadBlock(reader, child)
      block = readBlock(reader, child)
    }
    if (child.id === ID.blockDuration) duration = await reader.integer(child)
    if (child.id === ID.referenceBlock) isKeyframe = false
    if (child.id === ID.blockAdditions) alpha = (await readAlpha(reader, child)) ?? alpha
  }
  // The block may stand anywhere among the children, so its absence shows only after the last one.
  if (!block) throw new Error(`WebM block group at ${group.offset} has no block`)
  return { block, duration, isKeyframe, alpha }
}
