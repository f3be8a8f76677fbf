/*
 * Carries the selection of the canvas text across a loss of focus. It is copied from the page only
 * while the element has the focus, so a selection made in a panel does not overwrite it. Once the
 * focus is gone, the stored range is painted as a CSS highlight instead.
 */
import { domRangeOf, selectedRangeOf } from './editable-dom.ts'
import { textEditingSelection } from './text-editing-selection.ts'

const HIGHLIGHT = 'native-text-editing-selection'

export const hasFocus = (element: HTMLElement) => document.activeElement === element

export function storeSelection(element: HTMLElement, clipId: string): void {
  const range = hasFocus(element) && selectedRangeOf(element)
  if (range) textEditingSelection.set({ clipId, ...range })
}

/** Keeps the selection visible while the focus is in a panel. */
export function paintStoredSelection(element: HTMLElement, clipId: string): void {
  // With the focus here, the page's own selection already shows, and a caret without a range has
  // nothing to paint.
  const range = hasFocus(element) ? undefined : textEditingSelection.rangeFor(clipId)
  if (range) CSS.highlights.set(HIGHLIGHT, new Highlight(domRangeOf(element, range)))
  else CSS.highlights.delete(HIGHLIGHT)
}

export function forgetSelection(): void {
  textEditingSelection.set(undefined)
  CSS.highlights.delete(HIGHLIGHT)
}
