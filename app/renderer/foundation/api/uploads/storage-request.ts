/*
 * Wraps one exchange with storage in a watchdog that aborts it after a span without upload
 * progress. The exchange gets a single signal joining the caller's and the watchdog's, and a
 * failure is then read against both to tell a caller's abort, a stall and a broken network apart.
 */
import type { exchangeWithStorage, StorageAnswer, StorageRequest } from './storage-exchange.ts'
import { ResumableUploadError, UploadStalledError } from './upload-errors.ts'

const UPLOAD_STALL_MS = 120_000

export type WatchedRequest = Omit<StorageRequest, 'signal' | 'onSent'> & {
  signal?: AbortSignal
  onSent?: (bytes: number) => void
}

/** Sends one request and gives it up when it makes no progress for too long. */
export async function sendStorageRequest(
  exchange: typeof exchangeWithStorage,
  { signal, onSent, ...request }: WatchedRequest,
  stallMs = UPLOAD_STALL_MS,
): Promise<StorageAnswer> {
  const watchdog = createStallWatchdog(signal, stallMs)
  try {
    return await exchange({
      ...request,
      signal: watchdog.signal,
      onSent: (bytes) => {
        watchdog.onProgress()
        onSent?.(bytes)
      },
    })
  } catch (failure) {
    throw watchdog.failureOf(failure)
  } finally {
    // Without this the timer would stay pending for up to two minutes after the request has ended.
    watchdog.dispose()
  }
}

function createStallWatchdog(callerSignal: AbortSignal | undefined, stallMs: number) {
  const stall = new AbortController()
  const giveUp = () => stall.abort(new UploadStalledError(stallMs))
  // Runs from the start, and nothing restarts it after the last progress event, so the answer too
  // must come within this span.
  let timer = setTimeout(giveUp, stallMs)

  return {
    signal: AbortSignal.any([stall.signal, ...(callerSignal ? [callerSignal] : [])]),
    onProgress: () => {
      clearTimeout(timer)
      timer = setTimeout(giveUp, stallMs)
    },
    failureOf: (failure: unknown): unknown => {
      // Checked first, so the caller's abort passes through unwrapped even if the stall fired as
      // well.
      if (callerSignal?.aborted) return failure
      const code = stall.signal.aborted ? 'stalled' : 'network'
      return new ResumableUploadError(code, 0, failure)
    },
    dispose: () => clearTimeout(timer),
  }
}
