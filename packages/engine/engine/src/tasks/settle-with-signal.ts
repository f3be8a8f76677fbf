/**
 * Turns a promise and an optional abort signal into one outcome that callers can branch on without
 * catching. The first settlement counts, and the abort listener is removed with it.
 */
export type Settled<Value> =
  | { aborted: false; value: Value; error?: undefined }
  | { aborted: false; error: Error; value?: undefined }
  | { aborted: true; value?: undefined; error?: undefined }

const toError = (reason: unknown): Error =>
  reason instanceof Error || reason instanceof DOMException
    ? (reason as Error)
    : new Error(String(reason))

/** Waits for a task, or for the signal, and says what came; it never fails. */
export const settleWithSignal = <Value>(
  task: Promise<Value>,
  signal?: AbortSignal,
): Promise<Settled<Value>> =>
  new Promise((resolve) => {
    const abort = (): void => settle({ aborted: true })
    const settle = (outcome: Settled<Value>): void => {
      signal?.removeEventListener('abort', abort)
      // An abort outranks a result that arrives after it.
      resolve(signal?.aborted ? { aborted: true } : outcome)
    }
    // An already aborted signal fires no further event, so it is checked directly.
    if (signal?.aborted) abort()
    else signal?.addEventListener('abort', abort)
    task.then(
      (value) => settle({ aborted: false, value }),
      (reason: unknown) => settle({ aborted: false, error: toError(reason) }),
    )
  })
