import { useSyncExternalStore } from 'react'

import { storedText } from '../foundation/stored-values/index.ts'

type StoredFlag = ReturnType<typeof createStoredFlag>

/** A yes or no in local storage: no until it is set, yes where the storage cannot be read. */
export function createStoredFlag(key: string) {
  const stored = storedText(key)
  const listeners = new Set<() => void>()
  return {
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    get(): boolean {
      const text = stored.read()
      return text === undefined || text === 'true'
    },
    set(value: boolean): void {
      stored.write(String(value))
      for (const listener of listeners) listener()
    },
  }
}

export const useStoredFlag = ({ subscribe, get }: StoredFlag): boolean =>
  useSyncExternalStore(subscribe, get)
