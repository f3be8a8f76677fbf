import { joinBytes, readRange, trimMemoryBlocks } from '../bytes/index.ts'
import type { ByteSource, RangeRuntime } from '../bytes/index.ts'
import { createPauses } from '../tasks/index.ts'

/**
 * A piece of a file in memory, out of which readers take a few bytes at a time. While a file is read
 * in order, the pieces that follow are on their way before they are asked for.
 */
export type ByteWindow = {
  /** The bytes in memory, and where they begin in the file. */
  readonly bytes: Uint8Array
  readonly start: number
  has(offset: number, length: number): boolean
  /** Moves the window, if it must, to where it holds these bytes; they must lie in the file. */
  load(offset: number, length: number): Promise<void>
  /** Gives these bytes, also to callers that do not wait for one another. */
  read(offset: number, length: number): Promise<Uint8Array>
}

const PIECE_BYTES = 1_048_576
const LARGEST_PIECE_BYTES = 8 * PIECE_BYTES
/** Pieces grow while they come faster: fewer requests, and still none that others wait for long. */
const QUICK_MS = 200
const PIECES_AHEAD = 2

export const createByteWindow = (
  runtime: RangeRuntime,
  source: ByteSource,
  size: number,
): ByteWindow => {
  const pauseIfDue = createPauses()
  let bytes: Uint8Array = new Uint8Array(0)
  let start = 0
  let ahead: Promise<Uint8Array>[] = []
  let aheadBytes = PIECE_BYTES
  /** Where the first piece that is not on its way begins. */
  let aheadEnd = 0
  /** Pieces that were wanted one after the other; a single one says little about the next. */
  let piecesInOrder = 0

  const has = (offset: number, length: number): boolean =>
    offset >= start && offset + length <= start + bytes.length

  const fetchPiece = (offset: number, length: number): Promise<Uint8Array> =>
    readRange(runtime, source, { offset, length: Math.min(length, size - offset) })

  const fetchAhead = (pieces: number): void => {
    while (ahead.length < Math.min(pieces, PIECES_AHEAD) && aheadEnd < size) {
      // Ends that are multiples of a piece let whole blocks of the cache pass through uncopied.
      const length = aheadBytes - (aheadEnd % PIECE_BYTES)
      const askedAt = performance.now()
      const piece = fetchPiece(aheadEnd, length)
      piece.then(
        () => {
          const isQuick = performance.now() - askedAt < QUICK_MS
          if (isQuick) aheadBytes = Math.min(LARGEST_PIECE_BYTES, Math.max(aheadBytes, 2 * length))
        },
        // Only a piece that is still wanted tells of its failure.
        () => undefined,
      )
      ahead.push(piece)
      aheadEnd += length
    }
  }

  const startOver = (): void => {
    ahead = []
    aheadEnd = start + bytes.length
    aheadBytes = PIECE_BYTES
    piecesInOrder = 0
  }

  const moveOn = async (offset: number): Promise<void> => {
    const end = start + bytes.length
    piecesInOrder += 1
    fetchAhead(piecesInOrder)
    const next = await ahead.shift()!.catch((error: unknown) => {
      startOver()
      throw error
    })
    fetchAhead(piecesInOrder - 1)
    const kept = offset < end ? [bytes.subarray(offset - start)] : []
    start = Math.min(offset, end)
    bytes = joinBytes([...kept, next])
  }

  const jump = async (offset: number, length: number): Promise<void> => {
    bytes = await fetchPiece(offset, Math.max(length, PIECE_BYTES))
    start = offset
    startOver()
  }

  const load = async (offset: number, length: number): Promise<void> => {
    while (!has(offset, length)) {
      const end = start + bytes.length
      const isNext = bytes.length > 0 && offset >= start && offset < end + PIECE_BYTES
      if (isNext && length <= PIECE_BYTES) await moveOn(offset)
      else await jump(offset, length)
      // A whole file may pass through here while nothing is drawn that would trim its blocks.
      trimMemoryBlocks()
      await pauseIfDue()
    }
  }

  const take = (offset: number, length: number): Uint8Array =>
    bytes.subarray(offset - start, offset - start + length)

  let lastRead: Promise<unknown> = Promise.resolve()

  return {
    get bytes() {
      return bytes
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
