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
export type BlockReader = (range: ByteRange, options: SourceReadOptions) => Promise<Uint8Array>

const links = createLinkAdmission(() => performance.now())
const blockReaders = new WeakMap<ByteSource['read'], BlockReader>()
let lastReadNumber = 0

export const reconsiderReads = (): void => links.reconsider()

export const registerBlockReader = (source: ByteSource, reader: BlockReader): void => {
  blockReaders.set(source.read, reader)
}

export const isBlockCached = (source: ByteSource): boolean => blockReaders.has(source.read)

const millisecondsSince = (time: number): number => Math.round(performance.now() - time)

const readAdmitted = async (
  source: ByteSource,
  range: ByteRange,
  options: SourceReadOptions,
  askedAt: number,
): Promise<Uint8Array> => {
  const { signal, dueIn = () => Infinity, started } = options
  const link = source.link ?? source.id
  const admitted = await links.request({ ...range, link, dueIn, signal, started })
  const admittedAt = performance.now()
  const read = (lastReadNumber += 1)
  const queuedMs = millisecondsSince(askedAt)
  storageTrace.READ_START({ read, sourceId: source.id, ...range, queuedMs })
  let firstByteMs = -1
  const firstByte = (): void => {
    firstByteMs = millisecondsSince(admittedAt)
    admitted.firstByte()
  }
  let bytesRead: number | undefined
  try {
    signal?.throwIfAborted()
    const bytes = await source.read(range, { signal, firstByte })
    signal?.throwIfAborted()
    bytesRead = bytes.length
    storageTrace.READ_END({
      read,
      bytes: bytesRead,
      firstByteMs,
      ms: millisecondsSince(admittedAt),
    })
    return bytes
  } catch (error) {
    storageTrace.READ_FAIL({
      read,
      firstByteMs,
      ms: millisecondsSince(admittedAt),
      cause: error instanceof Error ? error.message : String(error),
      aborted: signal?.aborted ?? false,
    })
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
  const askedAt = performance.now()
  checkRange(range, source.size)
  options.signal?.throwIfAborted()
  const readBlocks = blockReaders.get(source.read)
  return readBlocks ? readBlocks(range, options) : readAdmitted(source, range, options, askedAt)
}
