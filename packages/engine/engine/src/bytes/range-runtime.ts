import { getDeviceBudgets, trackCacheUsage } from '../device/index.ts'
import { blockKey, blocksOfRange, isInMemory } from './block-cache/memory-blocks.ts'
import { checkRange, RangeReadError } from './byte-source.ts'
import type { ByteRange, ByteSource } from './byte-source.ts'
import { createChangeNotifier } from './change-notifier.ts'
import { isBlockCached, readSourceRange, reconsiderReads } from './source-reads.ts'
import { storageTrace } from './storage-trace.ts'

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

type RangeEntry = {
  bytes?: Uint8Array
  error?: RangeReadError
  pending?: Promise<void>
  cancel?: () => void
  started: boolean
  /** Reads since the last success. */
  attempts: number
  retryAt: number
  /** A back-off that the next demand turns into a time. */
  retryDelay?: number
  due: { at: number; now: number; live?: () => number }
  /** The memory blocks that hold the same bytes. */
  blocks?: string[]
}

export type RangeRuntime = {
  readonly entries: Map<string, RangeEntry>
  readonly maxBytes: number
  readonly onChange?: () => void
  disposed: boolean
  bytes: number
  pendingRequests: number
  completedBytes: number
  demandPass?: Set<string>
  kept: ReadonlySet<string>[]
  stopTracking: () => void
}

const FIRST_RETRY_MS = 250
const LONGEST_RETRY_MS = 5000
const MOST_DOUBLINGS = 5
const IDLE_WAIT_MS = 16

const notifyChange = createChangeNotifier<RangeRuntime>((runtime) => runtime.onChange?.())

export const rangeKey = (source: ByteSource, { offset, length }: ByteRange): string =>
  JSON.stringify([source.id, offset, length])

export const createRangeRuntime = (options: { onChange?: () => void } = {}): RangeRuntime => {
  const runtime: RangeRuntime = {
    entries: new Map(),
    maxBytes: getDeviceBudgets().cpu.rangeReads,
    onChange: options.onChange,
    disposed: false,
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

const millisecondsUntilDue = ({ due }: RangeEntry): number =>
  Math.min(due.at - due.now, due.live?.() ?? Infinity)

const toRangeError = (error: unknown): RangeReadError => {
  if (error instanceof RangeReadError) return error
  const message = error instanceof Error ? error.message : String(error)
  // A fetch that gets no answer fails with a TypeError; every other failure would come again.
  return new RangeReadError(message, { retryable: error instanceof TypeError, cause: error })
}

const retryDelayOf = (attempts: number): number =>
  Math.min(
    LONGEST_RETRY_MS,
    FIRST_RETRY_MS * 2 ** Math.min(Math.max(attempts, 1) - 1, MOST_DOUBLINGS),
  )

const takeBytes = (runtime: RangeRuntime, entry: RangeEntry, bytes: Uint8Array): void => {
  entry.bytes = bytes
  entry.error = undefined
  entry.attempts = 0
  runtime.bytes += bytes.length
  runtime.completedBytes += bytes.length
}

const takeFailure = (
  entry: RangeEntry,
  source: ByteSource,
  range: ByteRange,
  failure: RangeReadError,
): void => {
  const { error: previous } = entry
  const isSame = previous?.message === failure.message && previous.retryable === failure.retryable
  if (!isSame) entry.error = failure
  entry.retryAt = Infinity
  if (!failure.retryable) return
  const delayMs = retryDelayOf(entry.attempts)
  entry.retryDelay = delayMs
  const { attempts: attempt } = entry
  const cause = failure.message
  storageTrace.RANGE_RETRY({ sourceId: source.id, ...range, attempt, delayMs, cause })
}

const readWhole = async (
  source: ByteSource,
  range: ByteRange,
  entry: RangeEntry,
  signal: AbortSignal,
): Promise<Uint8Array> => {
  const bytes = await readSourceRange(source, range, {
    signal,
    dueIn: () => millisecondsUntilDue(entry),
    started: () => {
      entry.started = true
    },
  })
  if (bytes.length === range.length) return bytes
  throw new RangeReadError(
    `Source ${source.id} returned ${bytes.length} bytes for a ${range.length}-byte range`,
    { retryable: false },
  )
}

const startRead = (
  runtime: RangeRuntime,
  source: ByteSource,
  range: ByteRange,
  entry: RangeEntry,
): void => {
  const key = rangeKey(source, range)
  const controller = new AbortController()
  const isCurrent = (): boolean => !runtime.disposed && runtime.entries.get(key) === entry
  const withdrawn = new Promise<never>((_, reject) => {
    controller.signal.addEventListener('abort', () => reject(controller.signal.reason))
  })
  entry.started = false
  entry.attempts += 1
  runtime.pendingRequests += 1
  entry.cancel = () => {
    controller.abort(new DOMException('Range demand withdrawn', 'AbortError'))
  }
  entry.pending = Promise.race([readWhole(source, range, entry, controller.signal), withdrawn])
    .then(
      (bytes) => {
        if (isCurrent()) takeBytes(runtime, entry, bytes)
      },
      (error: unknown) => {
        if (isCurrent()) takeFailure(entry, source, range, toRangeError(error))
      },
    )
    .finally(() => {
      entry.pending = undefined
      entry.cancel = undefined
      runtime.pendingRequests -= 1
      if (!runtime.disposed) notifyChange(runtime)
    })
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
