/** Begins the work at once while fewer than the limit are at it, else in order of asking. */
export type TakeTurn = <Result>(
  work: () => Promise<Result>,
  /** Its abort ends the waiting; the work itself has to follow it too. */
  signal?: AbortSignal,
) => Promise<Result>

export const createTurns = (limit: number): TakeTurn => {
  let atWork = 0
  const waiting = new Set<() => void>()

  const untilCalled = (signal: AbortSignal | undefined): Promise<void> =>
    new Promise((resolve, reject) => {
      const begin = (): void => {
        signal?.removeEventListener('abort', giveUp)
        resolve()
      }
      const giveUp = (): void => {
        waiting.delete(begin)
        reject(signal?.reason)
      }
      waiting.add(begin)
      signal?.addEventListener('abort', giveUp, { once: true })
    })

  return async (work, signal) => {
    signal?.throwIfAborted()
    if (atWork < limit) atWork += 1
    else await untilCalled(signal)
    try {
      return await work()
    } finally {
      const [next] = waiting
      if (next) {
        waiting.delete(next)
        next()
      } else {
        atWork -= 1
      }
    }
  }
}
