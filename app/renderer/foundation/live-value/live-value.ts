import { useSyncExternalStore } from 'react'

/** A value that travels past React: however often it changes, it redraws only what shows it. */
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
