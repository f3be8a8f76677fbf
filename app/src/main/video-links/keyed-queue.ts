export type KeyedQueue = {
  /** Begins when all earlier work under this key has ended, or fails once the signal aborts. */
  run<Result>(key: string, signal: AbortSignal, work: () => Promise<Result>): Promise<Result>
}

const untilAborted = (signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    if (signal.aborted) resolve()
    signal.addEventListener('abort', () => resolve(), { once: true })
  })

export const createKeyedQueue = (): KeyedQueue => {
  const lastByKey = new Map<string, Promise<unknown>>()
  return {
    run(key, signal, work) {
      const earlier = lastByKey.get(key)
      const workInTurn = async () => {
        if (earlier) await Promise.race([earlier, untilAborted(signal)])
        signal.throwIfAborted()
        return work()
      }
      const result = workInTurn()
      // Whoever comes next also waits for the work that this one gave up waiting for.
      const settled = Promise.allSettled([earlier, result]).then(() => {
        if (lastByKey.get(key) === settled) lastByKey.delete(key)
      })
      lastByKey.set(key, settled)
      return result
    },
  }
}
