/*
 * Turns key presses anywhere in the window into recorder actions while shortcuts are enabled. A
 * lookup chooses a callback from the key, the recording phase and the element that received the
 * press, and the hook runs it. A press without a callback keeps its browser default.
 */
import { useEffect, useEffectEvent } from 'react'

import type { RecordingPhase } from '../takes/index.ts'

type Shortcuts = {
  isEnabled: boolean
  phase: RecordingPhase
  onRecord: () => void
  onPause: () => void
  onRetake: () => void
  onTogglePrompter?: () => void
  onWpmStep?: (direction: 1 | -1) => void
}

const OWNS_ALL_KEYS =
  "input, textarea, select, [contenteditable='true'], [role='slider'], [role='menu'], [role='dialog'], [role='alertdialog']"
const OWNS_SPACE = "[role='switch'], [role='checkbox']"

function actionOf(event: KeyboardEvent, shortcuts: Shortcuts): (() => void) | undefined {
  const { phase, onWpmStep } = shortcuts
  const isInside = (selector: string) =>
    event.target instanceof Element && event.target.closest(selector) !== null
  // Ignoring repeats keeps a held Space from flipping between recording and pausing; combinations
  // such as Ctrl+R stay with the browser.
  if (event.repeat || event.metaKey || event.ctrlKey || event.altKey) return undefined
  if (isInside(OWNS_ALL_KEYS)) return undefined
  switch (event.key.length === 1 ? event.key.toLowerCase() : event.key) {
    case ' ':
      if (phase === 'countdown' || isInside(OWNS_SPACE)) return undefined
      return phase === 'recording' ? shortcuts.onPause : shortcuts.onRecord
    case 'r':
      return phase === 'paused' ? shortcuts.onRetake : undefined
    case 'h':
      return shortcuts.onTogglePrompter
    case 'ArrowUp':
      // Without a handler this yields undefined, so the default is not prevented and the arrow can
      // still scroll the page.
      return onWpmStep && (() => onWpmStep(1))
    case 'ArrowDown':
      return onWpmStep && (() => onWpmStep(-1))
    default:
      return undefined
  }
}

export function useRecordingShortcuts(shortcuts: Shortcuts): void {
  // The effect event sees the latest shortcuts, so the listener is attached once and the
  // dependency list can stay empty.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const action = shortcuts.isEnabled && actionOf(event, shortcuts)
    if (!action) return
    event.preventDefault()
    action()
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])
}
