import {
  type Composition,
  itemDurationTicks,
  type ItemPlacement,
  type Layer,
  layerAcceptsItem,
  layerRole,
  type Tick,
  type TimelineItem,
} from '@kavrix/editor-document'

import type { DisplayedRow } from './row-order.ts'

/** Divider i is the gap above row i; the last one is the space below all rows. */
export type RowHit = { kind: 'row' | 'divider'; index: number }

const AFTER_CLIP_FROM_SHARE = 0.1
const NEW_ROW: Layer = { id: '', clips: [] }

/** Where a single clip starts when it is let go on a row. */
export function insertionTimeInRow(
  project: Composition,
  layer: Layer,
  movedId: string,
  ticks: Tick,
): Tick {
  const isMain = layerRole(project, layer) === 'main'
  let packedEnd = 0
  for (const clip of layer.clips) {
    if (clip.id === movedId) continue
    const start = isMain ? packedEnd : clip.startTicks
    const length = itemDurationTicks(clip)
    if (start <= ticks && ticks < start + length) {
      if (ticks - start >= length * AFTER_CLIP_FROM_SHARE) return start + length
      return isMain ? start : ticks
    }
    packedEnd += length
  }
  return isMain ? packedEnd : ticks
}

/** Sound opens new rows only below the main row, everything else only above it. */
export function dropRowPlacement(
  project: Composition,
  rows: readonly DisplayedRow[],
  item: TimelineItem,
  currentLayerId: string,
  hit: RowHit,
): ItemPlacement {
  const own: ItemPlacement = { kind: 'layer', layerId: currentLayerId }
  const main = rows.findIndex(({ role }) => role === 'main')
  const isSound = item.kind === 'audio'
  const newRowAt = (wanted: number): ItemPlacement => {
    if (!layerAcceptsItem(project, NEW_ROW, item)) return own
    const allowed = isSound ? Math.max(wanted, main + 1) : Math.min(wanted, main)
    const below = rows[main === -1 ? Math.max(0, wanted) : allowed]
    if (below) return { kind: 'newLayer', next: below.layer.id, side: 'above' }
    return { kind: 'newLayer', next: rows.at(-1)!.layer.id, side: 'below' }
  }

  if (hit.kind === 'divider') return newRowAt(hit.index)
  const row = rows[hit.index]
  if (!row) throw new Error('Expected the hit row to be defined')
  if (row.layer.id === currentLayerId || layerAcceptsItem(project, row.layer, item)) {
    return { kind: 'layer', layerId: row.layer.id }
  }
  if (isSound) return newRowAt(main + 1)
  return row.role === 'audio' && item.kind !== 'effect' ? newRowAt(main) : own
}
