/*
 * Compares where saved layout copies were drawn with where native draws them, and reports the
 * concurrent clips they change sides with. It reads `state.ownerOfLayoutCopy`, so it must run once
 * the layouts are attached; before that, absorbed copies would count as clips drawn alone.
 */
import type { ConversionState } from '../conversion-state.ts'
import { type PlacedClip, savedSpanOf } from '../saved-rows.ts'
import type { LayoutRecord } from './audit-links.ts'
import type { LayoutCellEntry } from './layout-entries.ts'

/** Reports the cells and fills that now draw on the other side of some clip. */
export function checkLayoutDrawOrder(
  state: ConversionState,
  layouts: readonly LayoutRecord[],
): void {
  if (layouts.length === 0) return
  const drawn = state.allClips
    .filter((placed) => isDrawnAlone(state, placed))
    .map(({ id, clip, row }) => ({ id, rowIndex: row.index, ...savedSpanOf(clip) }))
    .filter(({ from, to }) => to > from)

  for (const { owner, cells, background } of layouts) {
    const span = savedSpanOf(owner.clip)
    // Spans that merely touch, such as 0 to 4 and 4 to 6, are not concurrent.
    const concurrent = drawn.filter(
      ({ id, from, to }) => from < span.to && to > span.from && id !== owner.id,
    )
    const check = (
      { path }: LayoutCellEntry,
      part: 'cell' | 'backdrop',
      fromRow: number,
      toRow: number,
    ) => {
      const [lower, upper] = [Math.min(fromRow, toRow), Math.max(fromRow, toRow)]
      // With the owner in row 1 and a cell in row 4, clips in rows 2 and 3 count; those in the two
      // end rows do not.
      const count = concurrent.filter(({ rowIndex }) => lower < rowIndex && rowIndex < upper).length
      if (count === 0) return
      const what = `${part === 'cell' ? 'cell' : 'blurred fill'} ${toRow > fromRow ? 'above' : 'below'}`
      state.report({
        code: 'layout-draw-order',
        path,
        message: `Main drew this layout ${what} ${count} concurrent ${count === 1 ? 'clip' : 'clips'}; native draws owned cells right after their owner and the blurred fill behind every layer`,
        details: { clipId: owner.id, part, concurrentClips: count },
      })
    }
    for (const cell of cells) check(cell, 'cell', owner.row.index, cell.row.index)
    // Row -1 stands for the place behind every layer, so a fill from row 2 is checked against rows
    // 0 and 1.
    if (background) check(background, 'backdrop', -1, background.row.index)
  }
}

function isDrawnAlone(state: ConversionState, { id, clip, row }: PlacedClip): boolean {
  return (
    !row.hidden &&
    clip.type !== 'CaptionClip' &&
    clip.isVisible !== false &&
    !state.ownerOfLayoutCopy.has(id) &&
    !state.suppressedClipIds.has(id) &&
    !state.claimedCompanionIds.has(id)
  )
}
