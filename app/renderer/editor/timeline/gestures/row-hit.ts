/*
 * Finds the row or gap under a pointer height by measuring the row elements from top to bottom.
 */
import type { RowHit } from '../rows/index.ts'

export function rowElementsIn(rowsArea: HTMLElement): HTMLElement[] {
  return [...rowsArea.querySelectorAll<HTMLElement>('[data-layer-id]')]
}

export function rowAtClientY(rowsArea: HTMLElement, clientY: number): RowHit {
  const rows = rowElementsIn(rowsArea)
  for (const [index, row] of rows.entries()) {
    const { top, bottom } = row.getBoundingClientRect()
    // A gap takes the index of the row beneath it.
    if (clientY < top) return { kind: 'divider', index }
    if (clientY <= bottom) return { kind: 'row', index }
  }
  return { kind: 'divider', index: rows.length }
}
