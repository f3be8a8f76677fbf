/*
 * Clears the canvas selection when the primary button goes down on bare page. One listener on the
 * document hears the presses, and a chain of checks drops those that belong to a control, a
 * popover or a place outside the container.
 */
import { useEffect, useEffectEvent } from 'react'

import { type EditorHost, emptySelection, hasSelection } from '../host/index.ts'

const OPEN_POPOVER = '[data-popover]'

const CONTROLS = [
  '[data-canvas-surface], [data-settings-bar], [data-shot]',
  OPEN_POPOVER,
  '[role=dialog], [role=alertdialog], [role=menu], [role=listbox], [role=button], [role=slider]',
  'button, a[href], input, textarea, select, label',
  '[contenteditable]:not([contenteditable=false])',
].join(', ')

/** A press on bare page clears the selection; with a container, only a press inside it does. */
export function useOutsideDeselect(host: EditorHost, container?: Element | null): void {
  const deselect = useEffectEvent(({ button, ctrlKey, metaKey, target }: PointerEvent) => {
    if (button !== 0 || ctrlKey || metaKey || !hasSelection(host)) return
    if (!(target instanceof Element) || !target.isConnected) return
    // Undefined means the whole page, while null means a container that is not there yet, and then
    // no press counts.
    if (container !== undefined && !container?.contains(target)) return
    // An open popover anywhere keeps the selection, wherever the press lands.
    if (target.closest(CONTROLS) || document.querySelector(OPEN_POPOVER)) return
    host.select(emptySelection)
  })

  useEffect(() => {
    const listener = (event: PointerEvent) => deselect(event)
    // Capturing hears a press even when an element below stops it from bubbling.
    document.addEventListener('pointerdown', listener, true)
    return () => document.removeEventListener('pointerdown', listener, true)
  }, [])
}
