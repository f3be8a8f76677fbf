import { useSyncExternalStore } from 'react'

type StoredFlag = ReturnType<typeof createStoredFlag>

/** A yes or no in local storage: no until it is set, yes where the storage cannot be read. */
export function createStoredFlag(key: string) {
  const listeners = new Set<() => void>()
  return {
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    get(): boolean {
      try {
        return localStorage.getItem(key) === 'true'
      } catch {
        return true
      }
    },
    set(value: boolean): void {
      try {
        localStorage.setItem(key, String(value))
      } catch {
        return
      }
      for (const listener of listeners) listener()
    },
  }
}

export const useStoredFlag = ({ subscribe, get }: StoredFlag): boolean =>
  useSyncExternalStore(subscribe, get)
