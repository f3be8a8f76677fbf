import { useSyncExternalStore } from 'react'

/**
 * A value that changes many times a second. Drawing the recorded picture shares this thread, so
 * such a value travels past React and redraws only the component that shows it.
 */
export type Live<Value> = {
  get: () => Value
  subscribe: (onChange: () => void) => () => void
}

export function createLive<Value>(value: Value): Live<Value> & { set: (next: Value) => void } {
  const listeners = new Set<() => void>()
  return {
    get: () => value,
    set(next) {
      if (Object.is(next, value)) return
      value = next
      for (const listener of listeners) listener()
    },
    subscribe(onChange) {
      listeners.add(onChange)
      return () => void listeners.delete(onChange)
    },
  }
}

export function useLive<Value>(live: Live<Value>): Value {
  return useSyncExternalStore(live.subscribe, live.get)
}
