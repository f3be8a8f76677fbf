import type { KeyboardEvent } from 'react'

/** After a click the arrows and Enter still serve the sentences. */
export const WORD_UNDER_KEYS = '[data-start]:focus-visible'

/** Leads the focus along the words of a sentence, or the actions for one. */
export function stepAside({ key, target }: KeyboardEvent): void {
  const { previousElementSibling: left, nextElementSibling: right } = target as Element
  const next = key === 'ArrowLeft' ? left : key === 'ArrowRight' && right
  if (next instanceof HTMLElement) next.focus()
}

/** Gives a word the focus that has gone with its menu or its field. */
export function focusWordIfLost(wordId: string): void {
  if (document.activeElement === document.body) document.getElementById(wordId)?.focus()
}
