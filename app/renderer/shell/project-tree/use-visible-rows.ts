import { defaultRangeExtractor, useVirtualizer } from '@tanstack/react-virtual'
import { useRef, useState } from 'react'

import { TREE_ROW_HEIGHTS, type TreeRow } from './tree-rows.ts'

const ROWS_AROUND_VIEW = 8

/** Mounts the rows in view, and the one in use: a drag or the focus would end with its row. */
export function useVisibleRows(rows: readonly TreeRow[]) {
  const list = useRef<HTMLDivElement>(null)
  const [usedKey, keepMounted] = useState<string>()
  // oxlint-disable-next-line react/incompatible-library -- nothing of it is kept between renders
  const virtualizer = useVirtualizer({
    count: rows.length,
    // The tree fills the scroller that it stands in.
    getScrollElement: () => list.current?.closest('[data-tree-scroller]') ?? null,
    estimateSize: (index) => TREE_ROW_HEIGHTS[rows[index]!.kind],
    getItemKey: (index) => rows[index]!.key,
    overscan: ROWS_AROUND_VIEW,
    rangeExtractor: (range) => {
      const visible = defaultRangeExtractor(range)
      const used = rows.findIndex(({ key }) => key === usedKey)
      if (used === -1 || visible.includes(used)) return visible
      return [...visible, used].sort((a, b) => a - b)
    },
  })
  return {
    list,
    height: virtualizer.getTotalSize(),
    visible: virtualizer.getVirtualItems().map(({ index, start }) => ({
      row: rows[index]!,
      top: start,
    })),
    keepMounted,
  }
}
