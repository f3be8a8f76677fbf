export type Sleep = (durationMs: number, signal: AbortSignal) => Promise<void>

const LONGEST_TIMER_MS = 2 ** 31 - 1

export const sleepFor: Sleep = (durationMs, signal) =>
  new Promise((resolve) => {
    const timer = setTimeout(resolve, Math.min(durationMs, LONGEST_TIMER_MS))
    signal.addEventListener('abort', () => {
      clearTimeout(timer)
      resolve()
    })
  })

/** Sleeps that end early when there is something to do. */
export const createAlarm = (sleep: Sleep) => {
  let next = new AbortController()
  return {
    wake: (): void => next.abort(),
    /** Whoever looks for work takes this first: what comes up meanwhile ends the sleep at once. */
    arm: (): ((durationMs: number) => Promise<void>) => {
      next = new AbortController()
      const { signal } = next
      return async (durationMs) => {
        if (!signal.aborted) await sleep(durationMs, signal)
      }
    },
  }
}
