/*
 * Gives the sentence panel its keys: arrows step through the shown blocks, Space toggles playback
 * and Enter cuts or restores the focused block. A single listener on the window takes them in the
 * capture phase, before the focused element gets them. Keys with a modifier, keys that the target
 * uses itself, and keys pressed while the tool is closed or behind a dialog pass through
 * untouched.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react'

import { isInClosedTool } from '../../closed-tool.ts'
import { useClipsStudio } from '../../studio/index.ts'
import type { SentenceBlock } from '../sentences/sentence-blocks.ts'
import type { SentenceEditor } from '../use-sentence-editor.ts'
import { WORD_UNDER_KEYS } from './word-focus.ts'

/**
 * Boxes and buttons made from inputs take no text, so they are not excluded here; KEY_OWNERS
 * decides about them.
 */
const SENTENCE_EDITABLE_TARGETS =
  'input:not([type=checkbox], [type=radio], [type=button]), textarea, select, [contenteditable=true]'

/**
 * A focused word is among them, as it passes arrows to stepAside itself.
 */
const ARROW_OWNERS = `[role=slider], [role=tablist], [role=separator], [role=menu], ${WORD_UNDER_KEYS}`

/** Elements that have a use of their own for a key. */
const KEY_OWNERS = new Map([
  [' ', '[role=menu]'],
  ['ArrowLeft', ARROW_OWNERS],
  ['ArrowRight', ARROW_OWNERS],
  ['Enter', `button, a, [role=checkbox], [role=menu], ${WORD_UNDER_KEYS}`],
])

type ShortcutOptions = {
  editor: SentenceEditor
  panel: RefObject<HTMLElement | null>
  isEnabled: boolean
  onStep: (block: SentenceBlock) => void
}

export function useSentenceShortcuts({ editor, panel, isEnabled, onStep }: ShortcutOptions): void {
  const playback = useClipsStudio()?.playback

  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    if (!isShortcut(event) || isInClosedTool(panel.current) || isBehindDialog(panel.current)) return
    event.preventDefault()
    // The player listens for Space too, and two toggles are none.
    event.stopPropagation()
    const { shown, focusedId } = editor
    const index = shown.findIndex(({ id }) => id === focusedId)
    // Arrows come before the repeat check, so holding one keeps stepping, while a held Space or
    // Enter acts once.
    if (event.key.startsWith('Arrow')) {
      // The row that holds the keyboard focus goes before the focused block. From row 4,
      // ArrowRight leads to 5; with no row at all, either arrow leads to the first. Beyond either
      // end there is no block and nothing happens.
      const from = leaveRow(panel.current) ?? index
      const next = from < 0 ? shown[0] : shown[from + (event.key === 'ArrowLeft' ? -1 : 1)]
      if (next) onStep(next)
    } else if (event.repeat) return
    else if (event.key === ' ') {
      // A focused button or box could still react to the release of Space.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
      playback?.togglePlayPause()
    } else if (index >= 0) editor.toggle(shown[index]!)
  })

  useEffect(() => {
    if (!isEnabled) return
    const listener = (event: KeyboardEvent) => handleKey(event)
    // Removal needs the same capture flag, or the listener would stay.
    window.addEventListener('keydown', listener, true)
    return () => window.removeEventListener('keydown', listener, true)
  }, [isEnabled])
}

function isShortcut({ key, target, metaKey, ctrlKey, altKey }: KeyboardEvent): boolean {
  const owners = KEY_OWNERS.get(key)
  if (!owners || metaKey || ctrlKey || altKey) return false
  // Ancestors count as well, so an icon inside a button is treated as the button.
  return !(target instanceof Element && target.closest(`${SENTENCE_EDITABLE_TARGETS}, ${owners}`))
}

/** Where the focus was. Had it stayed on that row's box, Enter would cut the wrong sentence. */
function leaveRow(panel: HTMLElement | null): number | undefined {
  const focused = document.activeElement
  const row = focused?.closest<HTMLElement>('li[data-index]')
  // Undefined lets the caller fall back on the focused block.
  if (!(focused instanceof HTMLElement) || !row || !panel?.contains(row)) return undefined
  focused.blur()
  return Number(row.dataset.index)
}

/** The phone's tool sheet is a dialog too, but holds the panel. */
function isBehindDialog(panel: HTMLElement | null): boolean {
  // Dialogs that are in the page but hidden do not count. Without a panel, any visible dialog
  // blocks the keys.
  return [...document.querySelectorAll('[role=dialog], [role=alertdialog]')].some(
    (dialog) => dialog.checkVisibility() && !dialog.contains(panel),
  )
}
