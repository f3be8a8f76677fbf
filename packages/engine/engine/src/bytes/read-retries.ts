const listeners = new Set<() => void>()

/** Hears of every read that has failed and will be tried again, whoever waits for its bytes. */
export const onReadRetry = (listener: () => void): (() => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export const noteReadRetry = (): void => {
  for (const listener of listeners) listener()
}
