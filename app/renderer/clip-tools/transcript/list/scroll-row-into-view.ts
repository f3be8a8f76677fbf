/*
 * Centres a row of a virtualised list by setting the scroll position, then checks a frame later
 * and repeats while the row is not fully in view.
 */
import type { Virtualizer } from '@tanstack/react-virtual'

/**
 * Also the end for a row taller than its container, which can never be fully visible.
 */
const MOST_TRIES = 10

export function isRowVisible(container: HTMLElement, index: number): boolean {
  // A row that is not rendered has no element and counts as not visible.
  const row = container.querySelector(`[data-index="${index}"]`)?.getBoundingClientRect()
  const { top, bottom } = container.getBoundingClientRect()
  return row !== undefined && row.top >= top && row.bottom <= bottom
}

/** Rows are measured as they appear, which moves the target; hence the tries. Gives the cancel. */
export function scrollRowIntoView(
  virtualizer: Virtualizer<HTMLDivElement, Element>,
  container: HTMLElement,
  index: number,
): () => void {
  let frame = 0
  function attempt(count: number): void {
    const [offset] = virtualizer.getOffsetForIndex(index, 'center') ?? []
    if (offset !== undefined) container.scrollTop = offset
    frame = requestAnimationFrame(() => {
      if (count < MOST_TRIES && !isRowVisible(container, index)) attempt(count + 1)
    })
  }
  attempt(1)
  // The variable holds the latest request, so this ends the chain at whichever attempt it has
  // reached.
  return () => cancelAnimationFrame(frame)
}
