import type { Subscribe } from '@kavrix/desktop-bridge'

/** Keeps sign-in codes that arrive before anyone listens, for the first listener that comes. */
export type HandoffListeners = { receive(code: string): void; subscribe: Subscribe<string> }

export const createHandoffListeners = (): HandoffListeners => {
  const listeners = new Set<(code: string) => void>()
  const undelivered: string[] = []

  return {
    receive(code) {
      if (listeners.size === 0) undelivered.push(code)
      for (const listener of listeners) listener(code)
    },
    subscribe(listener) {
      listeners.add(listener)
      for (const code of undelivered.splice(0)) listener(code)
      return () => {
        listeners.delete(listener)
      }
    },
  }
}
