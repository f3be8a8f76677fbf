/*
 * Repeats an upload step until it succeeds, fails for good, is aborted or has failed too often in
 * a visible, online page. Between attempts it waits for a connection first and then for a delay
 * that grows with the counted failures. The loop learns about the page through UploadSurroundings
 * alone, so it can run with other surroundings than a browser's.
 */
import { waitUnlessAborted } from '../wait.ts'
import { ResumableUploadError } from './upload-errors.ts'

const UPLOAD_RETRY_DELAYS_MS = [1_000, 2_000, 5_000, 15_000, 30_000, 60_000]
const MAX_COUNTED_UPLOAD_ATTEMPTS = 10

/** What retries ask of the page they run in. */
export type UploadSurroundings = {
  isOnline: () => boolean
  isVisible: () => boolean
  untilOnline: (signal?: AbortSignal) => Promise<void>
  wait: (milliseconds: number, signal?: AbortSignal) => Promise<void>
}

export const pageSurroundings: UploadSurroundings = {
  isOnline: () => navigator.onLine,
  isVisible: () => !document.hidden,
  untilOnline: (signal) =>
    new Promise((resolve) => {
      // An abort resolves as well, which looks the same as being online; waitBeforeRetry therefore
      // checks the signal afterwards.
      if (navigator.onLine || signal?.aborted) return resolve()
      // Whichever event comes first removes both listeners, so none piles up on a signal that
      // outlives many waits.
      const settle = () => {
        window.removeEventListener('online', settle)
        signal?.removeEventListener('abort', settle)
        resolve()
      }
      window.addEventListener('online', settle)
      signal?.addEventListener('abort', settle)
    }),
  wait: waitUnlessAborted,
}

export type UploadRetryOptions = {
  surroundings: UploadSurroundings
  signal?: AbortSignal
  onAttemptFailed?: (failure: ResumableUploadError) => void
  onRetry?: (failure: ResumableUploadError) => void
}

/** Failures of a hidden or offline page don't count: such an upload never gives up. */
export async function retryUploadStep<Result>(
  step: () => Promise<Result>,
  { surroundings, signal, onAttemptFailed, onRetry }: UploadRetryOptions,
): Promise<Result> {
  let countedFailures = 0
  for (;;) {
    try {
      return await step()
    } catch (failure) {
      // Comes before the failure is sorted, so an abort surfaces with its own reason and is never
      // retried.
      throwIfAborted(signal)
      const isPassing = failure instanceof ResumableUploadError && failure.isRetryable
      if (!isPassing) throw failure
      if (surroundings.isVisible() && surroundings.isOnline()) countedFailures += 1
      // The tenth counted failure is thrown at once, with no further wait.
      if (countedFailures >= MAX_COUNTED_UPLOAD_ATTEMPTS) throw failure
      // Told before the wait, so that a listener can show the break while it lasts; onRetry
      // follows only when the wait is over.
      onAttemptFailed?.(failure)
      await waitBeforeRetry(countedFailures, surroundings, signal)
      onRetry?.(failure)
    }
  }
}

async function waitBeforeRetry(
  countedFailures: number,
  { untilOnline, wait }: UploadSurroundings,
  signal: AbortSignal | undefined,
): Promise<void> {
  // The first counted failure waits 1 s, the third 5 s, the sixth and later ones 60 s. When none
  // has counted yet, the index is held at 0 and the wait is 1 s.
  const index = Math.min(Math.max(countedFailures - 1, 0), UPLOAD_RETRY_DELAYS_MS.length - 1)
  await untilOnline(signal)
  await wait(UPLOAD_RETRY_DELAYS_MS[index]!, signal)
  throwIfAborted(signal)
}

function throwIfAborted(signal: AbortSignal | undefined): void {
  if (!signal?.aborted) return
  // The default reason of an abort is a DOMException, which passes as an Error; a bare text or
  // number is replaced.
  throw signal.reason instanceof Error
    ? signal.reason
    : new DOMException('Upload aborted', 'AbortError')
}
