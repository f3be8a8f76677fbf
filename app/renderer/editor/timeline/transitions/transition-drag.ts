import { useSyncExternalStore } from 'react'

import { transitionPresetDragType } from '../state/index.ts'

const DRAG_EVENTS = ['dragenter', 'dragend', 'drop'] as const
const listeners = new Set<() => void>()
let isActive = false

function observe({ type, dataTransfer }: DragEvent): void {
  const next =
    type === 'dragenter' && Boolean(dataTransfer?.types.includes(transitionPresetDragType))
  if (next === isActive) return
  isActive = next
  const notify = () => listeners.forEach((listener) => listener())
  // The zone that is being dropped on must stay until the drop has reached it.
  if (type === 'drop') setTimeout(notify)
  else notify()
}

function subscribe(listener: () => void): () => void {
  if (listeners.size === 0) {
    for (const type of DRAG_EVENTS) window.addEventListener(type, observe, true)
  }
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    for (const type of DRAG_EVENTS) window.removeEventListener(type, observe, true)
    isActive = false
  }
}

/** Whether a transition preset is being dragged anywhere on the page. */
export function useTransitionDragActive(): boolean {
  return useSyncExternalStore(subscribe, () => isActive)
}
