/*
 * Listens on the window for the sidebar's shortcuts and toggles the sidebar from the nearest
 * context. Where the focus is decides whether a key counts, so that typing and text formatting are
 * left alone.
 */
import { useEffect, useEffectEvent } from 'react'

import { useSidebar } from './sidebar-provider.tsx'

function isSidebarShortcut(event: KeyboardEvent): boolean {
  const { key, metaKey, ctrlKey, altKey, target } = event
  // Ctrl+B or Cmd+B commonly means bold in editable content, so it is left alone there. Plain
  // inputs have no such use for it, and it works in them.
  if ((metaKey || ctrlKey) && key.toLowerCase() === 'b') return !isContentEditable(target)
  return key === '[' && !metaKey && !ctrlKey && !altKey && !isTextEntryTarget(target)
}

/** Folds the sidebar with Ctrl+B, Cmd+B or "[" for as long as the caller is mounted. */
export function useSidebarShortcut(): void {
  const { toggleCollapsed } = useSidebar()
  // An effect event sees the latest toggleCollapsed, so the listener need not be registered again
  // when it changes.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!isSidebarShortcut(event)) return
    event.preventDefault()
    toggleCollapsed()
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])
}

function isContentEditable(target: EventTarget | null): boolean {
  return target instanceof HTMLElement && target.isContentEditable
}

function isTextEntryTarget(target: EventTarget | null): boolean {
  return (
    isContentEditable(target) ||
    (target instanceof Element && target.matches('input, textarea, select'))
  )
}
