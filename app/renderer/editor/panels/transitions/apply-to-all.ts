import { useSyncExternalStore } from 'react'

/** Outlives the panel: the timeline reads it when a transition is resized. */
let transitionApplyToAll = false
const listeners = new Set<() => void>()

export const isTransitionApplyToAll = (): boolean => transitionApplyToAll

export function setTransitionApplyToAll(isOn: boolean): void {
  transitionApplyToAll = isOn
  for (const listener of listeners) listener()
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function useTransitionApplyToAll(): boolean {
  return useSyncExternalStore(subscribe, isTransitionApplyToAll)
}
