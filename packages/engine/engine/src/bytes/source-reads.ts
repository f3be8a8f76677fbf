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

/** A browser opens six connections to a host. Who plays or seeks meanwhile needs some of them. */
const MOST_LONG_READS = 3
/** How many files of each link are read in pieces now. */
const longReads = new Map<string, number>()

export const reconsiderReads = (): void => links.reconsider()

export const registerBlockReader = (source: ByteSource, reader: BlockReader): void => {
  blockReaders.set(source.read, reader)
}

export const isBlockCached = (source: ByteSource): boolean => blockReaders.has(source.read)

const linkOf = ({ link, id }: ByteSource): string => link ?? id

const millisecondsSince = (time: number): number => Math.round(performance.now() - time)

/** Tells the trace how a read goes on. */
const traceRead = (
  source: ByteSource,
  range: ByteRange,
  { askedAt, signal }: { askedAt: number; signal?: AbortSignal },
) => {
  const startedAt = performance.now()
  const read = (lastReadNumber += 1)
  const queuedMs = millisecondsSince(askedAt)
  storageTrace.READ_START({ read, sourceId: source.id, ...range, queuedMs })
  let firstByteMs = -1
  return {
    firstByte(): void {
      firstByteMs = millisecondsSince(startedAt)
    },
    end(bytes: number): void {
      storageTrace.READ_END({ read, bytes, firstByteMs, ms: millisecondsSince(startedAt) })
    },
    fail(error: unknown): void {
      storageTrace.READ_FAIL({
        read,
        firstByteMs,
        ms: millisecondsSince(startedAt),
        cause: error instanceof Error ? error.message : String(error),
        aborted: signal?.aborted ?? false,
      })
    },
  }
}

const readAdmitted = async (
  source: ByteSource,
  range: ByteRange,
  { signal, dueIn = () => Infinity, started }: SourceReadOptions,
): Promise<Uint8Array> => {
  const askedAt = performance.now()
  const admitted = await links.request({ ...range, link: linkOf(source), dueIn, signal, started })
  const trace = traceRead(source, range, { askedAt, signal })
  const firstByte = (): void => {
    trace.firstByte()
    admitted.firstByte()
  }
  let bytesRead: number | undefined
  try {
    signal?.throwIfAborted()
    const bytes = await source.read(range, { signal, firstByte })
    signal?.throwIfAborted()
    bytesRead = bytes.length
    trace.end(bytesRead)
    return bytes
  } catch (error) {
    trace.fail(error)
    throw error
  } finally {
    admitted.end(bytesRead)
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

/**
 * Reads a range in pieces, as the source gives them; whoever takes them may stop at any. Gives none
 * while the link has enough of such reads. They may last for minutes, so the link does not count them
 * among those that others wait for.
 */
export const readSourcePieces = async function* (
  source: ByteSource,
  range: ByteRange,
  pieceBytes: number,
  signal: AbortSignal,
): AsyncGenerator<Uint8Array> {
  const link = linkOf(source)
  const running = longReads.get(link) ?? 0
  if (!source.readPieces || running >= MOST_LONG_READS) return
  longReads.set(link, running + 1)
  const trace = traceRead(source, range, { askedAt: performance.now(), signal })
  const { firstByte } = trace
  let bytes = 0
  let hasFailed = false
  try {
    for await (const piece of source.readPieces(range, pieceBytes, { signal, firstByte })) {
      bytes += piece.length
      yield piece
    }
  } catch (error) {
    hasFailed = true
    trace.fail(error)
    throw error
  } finally {
    longReads.set(link, longReads.get(link)! - 1)
    if (!hasFailed) trace.end(bytes)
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
