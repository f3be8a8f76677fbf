/*
 * Draws only the rows that useVisibleRows picks, each placed absolutely at its own offset in a box
 * of the given height.
 */
import { type TreeRowActions, TreeRowView } from './tree-row-view.tsx'
import type { TreeRow } from './tree-rows.ts'
import { useVisibleRows } from './use-visible-rows.ts'

export type TreeRowListProps = {
  rows: readonly TreeRow[]
  isActive: (row: TreeRow) => boolean
  isDropOver: (row: TreeRow) => boolean
  actions: TreeRowActions
}

/** Scrolling draws this list again and nothing around it. */
export function TreeRowList({ rows, isActive, isDropOver, actions }: TreeRowListProps) {
  // A row that takes focus or starts a drag is reported to keepMounted, because removing its
  // element while scrolling would lose the focus or cut the drag off from its handlers.
  const { list, height, visible, keepMounted } = useVisibleRows(rows)
  return (
    <div ref={list} className="relative" style={{ height }}>
      {visible.map(({ row, top }) => (
        <div
          key={row.key}
          className="absolute inset-x-0"
          style={{ top }}
          onFocus={() => keepMounted(row.key)}
          onDragStart={() => keepMounted(row.key)}
        >
          <TreeRowView
            row={row}
            isActive={isActive(row)}
            isDropOver={isDropOver(row)}
            actions={actions}
          />
        </div>
      ))}
    </div>
  )
}
