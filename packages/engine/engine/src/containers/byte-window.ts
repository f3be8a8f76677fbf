import { joinBytes, readOn, readRange, trimMemoryBlocks } from '../bytes/index.ts'
import type { ByteSource, RangeRuntime } from '../bytes/index.ts'
import { createPauses } from '../tasks/index.ts'

/** A piece of a file in memory, out of which readers take a few bytes at a time. */
export type ByteWindow = {
  /** The bytes in memory, and where they begin in the file; they hold until the next load. */
  readonly view: DataView
  readonly start: number
  has(offset: number, length: number): boolean
  /** Moves the window, if it must, to where it holds these bytes; they must lie in the file. */
  load(offset: number, length: number): Promise<void>
  /** Gives a copy of these bytes, also to callers that do not wait for one another. */
  read(offset: number, length: number): Promise<Uint8Array>
}

const PIECE_BYTES = 1_048_576
/** What is not wanted is read over where that takes no longer than a new request would. */
const REQUEST_MS = 50

export const createByteWindow = (
  runtime: RangeRuntime,
  source: ByteSource,
  size: number,
): ByteWindow => {
  const pauseIfDue = createPauses()
  let bytes: Uint8Array = new Uint8Array(0)
  let view = new DataView(bytes.buffer)
  let start = 0
  /** While the file is read in order, the pieces after the window. */
  let following: AsyncGenerator<Uint8Array> | undefined
  /** One piece after another says that more will be wanted; a single one does not. */
  let isInOrder = false
  let lastPieceMs = Infinity

  const has = (offset: number, length: number): boolean =>
    offset >= start && offset + length <= start + bytes.length

  const isAhead = (offset: number): boolean => {
    const piecesBetween = (offset - start - bytes.length) / PIECE_BYTES
    const isNear = piecesBetween < 1 || piecesBetween * lastPieceMs < REQUEST_MS
    return bytes.length > 0 && offset >= start && isNear
  }

  const place = (newBytes: Uint8Array, newStart: number): void => {
    bytes = newBytes
    view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
    start = newStart
  }

  /** Ends that are multiples of a piece touch no more blocks of the cache than needed. */
  const fetchPiece = (offset: number, least = 0): Promise<Uint8Array> => {
    const length = Math.max(least, PIECE_BYTES - (offset % PIECE_BYTES))
    return readRange(runtime, source, { offset, length: Math.min(length, size - offset) })
  }

  const stopFollowing = (): void => {
    void following?.return(undefined)
    following = undefined
  }

  const nextPiece = async (offset: number): Promise<Uint8Array | undefined> => {
    if (isInOrder) following ??= readOn(runtime, source, offset)
    isInOrder = true
    return following ? (await following.next()).value : fetchPiece(offset)
  }

  /** Gives false where the file cannot be read on; perhaps only what nobody wants is damaged. */
  const moveOn = async (offset: number): Promise<boolean> => {
    const end = start + bytes.length
    const kept = bytes.slice(Math.min(bytes.length, offset - start))
    const next = await nextPiece(end).catch(() => undefined)
    if (next) place(kept.length > 0 ? joinBytes([kept, next]) : next, end - kept.length)
    return next !== undefined
  }

  /** Reads the range by itself, which tries again where that helps, or says what is wrong. */
  const jump = async (offset: number, length: number): Promise<void> => {
    stopFollowing()
    isInOrder = false
    place(await fetchPiece(offset, length), offset)
  }

  const load = async (offset: number, length: number): Promise<void> => {
    while (!has(offset, length)) {
      const askedAt = performance.now()
      const hasMoved = length <= PIECE_BYTES && isAhead(offset) && (await moveOn(offset))
      if (!hasMoved) await jump(offset, length)
      lastPieceMs = performance.now() - askedAt
      // A whole file may pass through here while nothing is drawn that would trim its blocks.
      trimMemoryBlocks()
      await pauseIfDue()
    }
  }

  const take = (offset: number, length: number): Uint8Array =>
    bytes.slice(offset - start, offset - start + length)

  let lastRead: Promise<unknown> = Promise.resolve()

  return {
    get view() {
      return view
    },
    get start() {
      return start
    },
    has,
    load,
    async read(offset, length) {
      if (has(offset, length)) return take(offset, length)
      const reading = lastRead.then(async () => {
        await load(offset, length)
        return take(offset, length)
      })
      lastRead = reading.catch(() => undefined)
      return reading
    },
  }
}
