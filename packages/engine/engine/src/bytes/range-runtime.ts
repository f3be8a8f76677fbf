import { getDeviceBudgets, trackCacheUsage } from '../device/index.ts'
import { blockKey, blocksOfRange, isInMemory } from './block-cache/memory-blocks.ts'
import { checkRange } from './byte-source.ts'
import type { ByteRange, ByteSource, RangeReadError } from './byte-source.ts'
import { rangeKey, startRead, toRangeError } from './range-entry.ts'
import type { RangeEntry, RangeRuntime } from './range-entry.ts'
import { isBlockCached, readSourceOn, reconsiderReads } from './source-reads.ts'

/** When bytes are needed: a time on the page's clock, or a function giving the milliseconds left. */
export type Due = number | (() => number)

export type RangeStatus = {
  bytes?: Uint8Array
  error?: RangeReadError
  /** A read is running. */
  loading: boolean
  /** The running read waits for its turn. */
  queued: boolean
}

const IDLE_WAIT_MS = 16

export const createRangeRuntime = (options: { onChange?: () => void } = {}): RangeRuntime => {
  const runtime: RangeRuntime = {
    entries: new Map(),
    maxBytes: getDeviceBudgets().cpu.rangeReads,
    onChange: options.onChange,
    disposed: false,
    disposal: new AbortController(),
    bytes: 0,
    pendingRequests: 0,
    completedBytes: 0,
    kept: [],
    stopTracking: trackCacheUsage('rangeReads', 'cpu', () => ({
      bytes: runtime.bytes,
      budget: runtime.maxBytes,
      entries: runtime.entries.size,
    })),
  }
  return runtime
}

const dropEntry = (runtime: RangeRuntime, key: string, entry: RangeEntry): void => {
  runtime.entries.delete(key)
  runtime.bytes -= entry.bytes?.length ?? 0
  entry.cancel?.()
}

export const disposeRangeRuntime = (runtime: RangeRuntime): void => {
  runtime.stopTracking()
  runtime.disposed = true
  runtime.disposal.abort(new DOMException('Range runtime is disposed', 'AbortError'))
  for (const entry of runtime.entries.values()) entry.cancel?.()
  runtime.entries.clear()
  runtime.bytes = 0
}

export const beginRangeDemandPass = (runtime: RangeRuntime): void => {
  if (runtime.disposed || runtime.demandPass) throw new Error('Invalid range demand pass')
  runtime.demandPass = new Set()
  runtime.kept = []
}

/** Ranges that stay held while the budget allows, although the pass does not demand them. */
export const keepRanges = (runtime: RangeRuntime, keys: ReadonlySet<string>): void => {
  if (!runtime.demandPass) throw new Error('Ranges are kept within a range demand pass')
  runtime.kept.push(keys)
}

export const endRangeDemandPass = (runtime: RangeRuntime): void => {
  const { demandPass, kept } = runtime
  if (!demandPass) throw new Error('Range demand pass is not active')
  runtime.demandPass = undefined
  for (const [key, entry] of runtime.entries) {
    if (demandPass.has(key)) continue
    const isHeldElsewhere = entry.bytes && entry.blocks?.every(isInMemory)
    const isUnwanted = !kept.some((keys) => keys.has(key))
    const isTooMuch = !entry.bytes || runtime.bytes > runtime.maxBytes
    if (isHeldElsewhere || (isUnwanted && isTooMuch)) dropEntry(runtime, key, entry)
  }
  runtime.kept = []
  reconsiderReads()
}

/** What failed for good is read anew when it is demanded again: its drive may be back. */
export const forgetFailedReads = (runtime: RangeRuntime): void => {
  for (const [key, entry] of runtime.entries) {
    if (entry.error?.retryable === false && !entry.pending) dropEntry(runtime, key, entry)
  }
}

const demandedEntry = (runtime: RangeRuntime, source: ByteSource, range: ByteRange): RangeEntry => {
  const key = rangeKey(source, range)
  const entry = runtime.entries.get(key) ?? {
    started: false,
    attempts: 0,
    retryAt: 0,
    due: { at: Infinity, now: 0 },
    blocks: isBlockCached(source)
      ? blocksOfRange(range).map((block) => blockKey(source.id, block))
      : undefined,
  }
  runtime.entries.delete(key)
  runtime.entries.set(key, entry)
  return entry
}

/** While a read runs, the earliest time at which anybody needed its bytes holds. */
const moveDue = (entry: RangeEntry, now: number, due: Due): void => {
  if (!entry.pending) entry.due = { at: Infinity, now }
  entry.due.now = now
  if (typeof due === 'function') entry.due.live = due
  else entry.due.at = Math.min(entry.due.at, due)
}

const evictOutsidePass = (runtime: RangeRuntime, current: RangeEntry): void => {
  for (const [key, entry] of runtime.entries) {
    if (runtime.bytes <= runtime.maxBytes) return
    if (entry !== current && !entry.pending) dropEntry(runtime, key, entry)
  }
}

const refusalOf = (range: ByteRange, source: ByteSource): RangeReadError | undefined => {
  try {
    checkRange(range, source.size)
    return undefined
  } catch (error) {
    return toRangeError(error)
  }
}

/**
 * Asks for a range and says how it stands. A range that the file cannot have, as damaged files name
 * them, is an error of that range alone.
 */
export const demandRange = (
  runtime: RangeRuntime,
  source: ByteSource,
  range: ByteRange,
  now: number,
  due: Due = now,
): RangeStatus => {
  if (runtime.disposed) throw new Error('Range runtime is disposed')
  const refusal = refusalOf(range, source)
  if (refusal) return { error: refusal, loading: false, queued: false }
  runtime.demandPass?.add(rangeKey(source, range))
  const entry = demandedEntry(runtime, source, range)
  moveDue(entry, now, due)
  if (entry.pending) reconsiderReads()
  if (!runtime.demandPass) evictOutsidePass(runtime, entry)
  if (entry.retryDelay !== undefined) {
    entry.retryAt = now + entry.retryDelay
    entry.retryDelay = undefined
  }
  if (!entry.bytes && !entry.pending && now >= entry.retryAt) {
    startRead(runtime, source, range, entry)
  }
  const loading = entry.pending !== undefined
  return { bytes: entry.bytes, error: entry.error, loading, queued: loading && !entry.started }
}

const wait = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => {
    setTimeout(resolve, Math.max(0, milliseconds))
  })

/** Reads a range now, for as long as it takes: failures that may pass are tried again. */
export const readRange = async (
  runtime: RangeRuntime,
  source: ByteSource,
  range: ByteRange,
): Promise<Uint8Array> => {
  for (;;) {
    const now = performance.now()
    const { bytes, error } = demandRange(runtime, source, range, now)
    if (bytes) return bytes
    const entry = runtime.entries.get(rangeKey(source, range))
    if (entry?.pending) await entry.pending
    else if (error && !error.retryable) throw error
    else await wait(error && entry ? entry.retryAt - now : IDLE_WAIT_MS)
    if (runtime.disposed) throw new Error('Range runtime is disposed')
    if (entry?.bytes) return entry.bytes
    if (entry?.error && !entry.error.retryable) throw entry.error
  }
}

/** What follows a place in a file, as `readSourceOn` gives it, for as long as the runtime lives. */
export const readOn = (
  runtime: RangeRuntime,
  source: ByteSource,
  offset: number,
): AsyncGenerator<Uint8Array> | undefined => {
  const { signal } = runtime.disposal
  const pieces = readSourceOn(source, offset, signal)
  signal.addEventListener('abort', () => void pieces?.return(undefined))
  return pieces
}
