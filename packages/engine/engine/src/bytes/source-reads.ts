import { checkRange } from './byte-source.ts'
import type { ByteRange, ByteSource } from './byte-source.ts'
import { createLinkAdmission } from './link-admission.ts'
import { storageTrace } from './storage-trace.ts'

export type SourceReadOptions = {
  signal?: AbortSignal
  /** Milliseconds until the bytes are needed; without it the read has no due time. */
  dueIn?: () => number
  /** Called when the read is admitted. */
  started?: () => void
}

/** Reads a source whose bytes are kept in blocks; such a source admits its own downloads. */
export type BlockReader = {
  read(range: ByteRange, options: SourceReadOptions): Promise<Uint8Array>
  readOn(offset: number, signal: AbortSignal): AsyncGenerator<Uint8Array>
}

const links = createLinkAdmission(() => performance.now())
const blockReaders = new WeakMap<ByteSource['read'], BlockReader>()
let lastReadNumber = 0

export const reconsiderReads = (): void => links.reconsider()

export const registerBlockReader = (source: ByteSource, reader: BlockReader): void => {
  blockReaders.set(source.read, reader)
}

export const isBlockCached = (source: ByteSource): boolean => blockReaders.has(source.read)

const millisecondsSince = (time: number): number => Math.round(performance.now() - time)

/** A read that its link has admitted. */
type RunningRead = {
  firstByte: () => void
  end: (bytes: number) => void
  fail: (error: unknown) => void
}

const startRead = async (
  source: ByteSource,
  range: ByteRange,
  { signal, dueIn = () => Infinity, started }: SourceReadOptions,
): Promise<RunningRead> => {
  const askedAt = performance.now()
  const link = source.link ?? source.id
  const admitted = await links.request({ ...range, link, dueIn, signal, started })
  const admittedAt = performance.now()
  const read = (lastReadNumber += 1)
  const queuedMs = millisecondsSince(askedAt)
  storageTrace.READ_START({ read, sourceId: source.id, ...range, queuedMs })
  let firstByteMs = -1
  return {
    firstByte() {
      firstByteMs = millisecondsSince(admittedAt)
      admitted.firstByte()
    },
    end(bytes) {
      storageTrace.READ_END({ read, bytes, firstByteMs, ms: millisecondsSince(admittedAt) })
      admitted.end(bytes)
    },
    fail(error) {
      storageTrace.READ_FAIL({
        read,
        firstByteMs,
        ms: millisecondsSince(admittedAt),
        cause: error instanceof Error ? error.message : String(error),
        aborted: signal?.aborted ?? false,
      })
      admitted.end()
    },
  }
}

const readAdmitted = async (
  source: ByteSource,
  range: ByteRange,
  options: SourceReadOptions,
): Promise<Uint8Array> => {
  const { signal } = options
  const { firstByte, end, fail } = await startRead(source, range, options)
  try {
    signal?.throwIfAborted()
    const bytes = await source.read(range, { signal, firstByte })
    signal?.throwIfAborted()
    end(bytes.length)
    return bytes
  } catch (error) {
    fail(error)
    throw error
  }
}

/** The single road to a source's bytes. */
export const readSourceRange = async (
  source: ByteSource,
  range: ByteRange,
  options: SourceReadOptions = {},
): Promise<Uint8Array> => {
  checkRange(range, source.size)
  options.signal?.throwIfAborted()
  const blocks = blockReaders.get(source.read)
  return blocks ? blocks.read(range, options) : readAdmitted(source, range, options)
}

/** Reads a range in pieces, as the source gives them; whoever takes them may stop at any. */
export const readSourcePieces = async function* (
  source: ByteSource,
  range: ByteRange,
  pieceBytes: number,
  signal: AbortSignal,
): AsyncGenerator<Uint8Array> {
  if (!source.readPieces) return
  const { firstByte, end, fail } = await startRead(source, range, { signal, dueIn: () => 0 })
  let bytes = 0
  let hasFailed = false
  try {
    for await (const piece of source.readPieces(range, pieceBytes, { signal, firstByte })) {
      bytes += piece.length
      yield piece
    }
  } catch (error) {
    hasFailed = true
    fail(error)
    throw error
  } finally {
    if (!hasFailed) end(bytes)
  }
}

/**
 * The bytes of a block-cached source from a place on, for whoever reads it to its end. Each piece
 * holds until the next one is asked for. They may end early, for whatever reason.
 */
export const readSourceOn = (
  source: ByteSource,
  offset: number,
  signal: AbortSignal,
): AsyncGenerator<Uint8Array> | undefined => blockReaders.get(source.read)?.readOn(offset, signal)
