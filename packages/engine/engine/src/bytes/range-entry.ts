/*
 * Runs the read of one byte range and books its outcome on the entry and the runtime that hold it.
 * startRead races the source read against a withdrawal, then takeBytes or takeFailure records the
 * result, so a failed read ends up in entry.error instead of being thrown at whoever awaits
 * pending. Nothing here starts a second read: a failure leaves only a delay, and the range is read
 * again when it is next demanded.
 */
import { RangeReadError } from './byte-source.ts'
import type { ByteRange, ByteSource } from './byte-source.ts'
import { createChangeNotifier } from './change-notifier.ts'
import { noteReadRetry } from './read-retries.ts'
import { readSourceRange } from './source-reads.ts'
import { storageTrace } from './storage-trace.ts'

/** How one range comes to be held: its read, and the times at which a failed one is tried again. */

export type RangeEntry = {
  bytes?: Uint8Array
  error?: RangeReadError
  pending?: Promise<void>
  cancel?: () => void
  started: boolean
  /** Reads since the last success. */
  attempts: number
  /**
   * Infinity after a failure. The next demand replaces it if retryDelay is set; otherwise it
   * stays, and the entry is not read again.
   */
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
  /** Ends what reads on for the runtime. */
  readonly disposal: AbortController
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

const notifyChange = createChangeNotifier<RangeRuntime>((runtime) => runtime.onChange?.())

export const rangeKey = (source: ByteSource, { offset, length }: ByteRange): string =>
  JSON.stringify([source.id, offset, length])

/**
 * The time left counts from the last demand, not from the present clock: at 500 with now 300 gives
 * 200, and a live answer of 50 lowers that to 50.
 */
const millisecondsUntilDue = ({ due }: RangeEntry): number =>
  Math.min(due.at - due.now, due.live?.() ?? Infinity)

export const toRangeError = (error: unknown): RangeReadError => {
  if (error instanceof RangeReadError) return error
  const message = error instanceof Error ? error.message : String(error)
  // A fetch that gets no answer fails with a TypeError; every other failure would come again.
  return new RangeReadError(message, { retryable: error instanceof TypeError, cause: error })
}

/**
 * Doubles from 250 ms with each attempt: the fifth waits 4000, and the sixth would wait 8000 but
 * is cut to 5000.
 */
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
  // A retry that fails the same way keeps the earlier error object, so holders see a new one only
  // when the message or the retryability changes.
  if (!isSame) entry.error = failure
  entry.retryAt = Infinity
  if (!failure.retryable) return
  const delayMs = retryDelayOf(entry.attempts)
  entry.retryDelay = delayMs
  const { attempts: attempt } = entry
  const cause = failure.message
  storageTrace.RANGE_RETRY({ sourceId: source.id, ...range, attempt, delayMs, cause })
  noteReadRetry()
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

export const startRead = (
  runtime: RangeRuntime,
  source: ByteSource,
  range: ByteRange,
  entry: RangeEntry,
): void => {
  const key = rangeKey(source, range)
  const controller = new AbortController()
  // An entry that was dropped meanwhile must not add its bytes, since dropping has already settled
  // the runtime's total.
  const isCurrent = (): boolean => !runtime.disposed && runtime.entries.get(key) === entry
  const withdrawn = new Promise<never>((_, reject) => {
    controller.signal.addEventListener('abort', () => reject(controller.signal.reason))
  })
  entry.started = false
  // Counted before the outcome is known, so the first failure already finds attempts at 1.
  entry.attempts += 1
  runtime.pendingRequests += 1
  entry.cancel = () => {
    controller.abort(new DOMException('Range demand withdrawn', 'AbortError'))
  }
  // The race ends pending as soon as the demand is withdrawn, even if the source is slow to heed
  // its signal.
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
      // Runs for withdrawn reads as well, which keeps pendingRequests balanced with the increment
      // above. Listeners are told only after the result is stored.
      entry.pending = undefined
      entry.cancel = undefined
      runtime.pendingRequests -= 1
      if (!runtime.disposed) notifyChange(runtime)
    })
}
