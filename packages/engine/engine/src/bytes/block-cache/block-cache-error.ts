/*
 * Turns failures of the block cache into trace events and into errors for listeners. Each failure
 * is traced, then reduced to a key of operation and code; listeners hear of a key the first time
 * it occurs. The listeners and the keys belong to the module, so all caches in one page share
 * them.
 */
import { storageTrace } from '../storage-trace.ts'

export class BlockCacheError extends Error {
  override readonly name = 'BlockCacheError'
  readonly code: string
  readonly details?: Record<string, unknown>

  constructor(
    message: string,
    options: { code: string; details?: Record<string, unknown>; cause?: unknown },
  ) {
    super(message, { cause: options.cause })
    this.code = options.code
    if (options.details) this.details = options.details
  }
}

const listeners = new Set<(error: BlockCacheError) => void>()
const reportedKeys = new Set<string>()

export const onBlockCacheError = (listener: (error: BlockCacheError) => void): (() => void) => {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

/**
 * Errors of the cache carry their own code; others are told apart by their name, and a thrown
 * value that is no error counts as 'Error'.
 */
const codeOf = (error: unknown): string => {
  if (error instanceof BlockCacheError) return error.code
  return error instanceof Error || error instanceof DOMException ? error.name : 'Error'
}

const messageOf = (error: unknown): string =>
  error instanceof Error || error instanceof DOMException ? error.message : String(error)

/** The cache never fails a read. The trace sees every failure, listeners each kind of them once. */
export const reportBlockCacheError = (
  operation: string,
  sourceId: string | undefined,
  error: unknown,
): void => {
  const message = messageOf(error)
  storageTrace.BLOCK_CACHE_ERROR({ operation, sourceId, cause: message })
  const code = codeOf(error)
  // A full disk is one kind whatever the operation. Otherwise the first word of the operation
  // counts, so an operation 'read 2' that meets a NotFoundError gives 'read NotFoundError'.
  const key = code === 'disk-full' ? code : `${operation.split(' ')[0]} ${code}`
  if (reportedKeys.has(key)) return
  // Marked even when nobody listens, so a listener added later does not hear of this kind.
  reportedKeys.add(key)
  const subject = sourceId === undefined ? '' : ` (${sourceId})`
  // The code of the reported error is the key; the original error stays as its cause.
  const reported = new BlockCacheError(`Block cache ${operation} failed${subject}: ${message}`, {
    code: key,
    cause: error,
    details: error instanceof BlockCacheError ? error.details : undefined,
  })
  for (const listener of listeners) listener(reported)
}
