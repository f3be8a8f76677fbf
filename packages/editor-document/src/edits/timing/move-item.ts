/*
 * Offers two ways to move an item. One takes a top-level item out and inserts it on a chosen row;
 * the other rewrites a start in place, inside groups too, and leaves the neighbours where they
 * are. Both report the transitions that were lost on the way.
 */
import { type Composition, isVisualClip, mapLayers } from '../../items/index.ts'
import type { Tick } from '../../time.ts'
import { findItemForEdit } from '../find-item.ts'
import { expectOnFrameGrid } from '../frame-grid.ts'
import { changeInRoot } from '../map-items.ts'
import type { DroppedTransition, EditResult, ItemPlacement } from '../project-edit.ts'
import { reconcileTransitions, withoutTransition } from '../reconcile-transitions.ts'
import { insertItemOnLayer } from './place-item.ts'
import { startingAt } from './starting-at.ts'
import { takeOut } from './take-out.ts'

/** Moves an item to another row, or along its own. */
export function moveItemToRow(
  project: Composition,
  itemId: string,
  placement: ItemPlacement,
  startTicks: Tick,
): EditResult {
  const { layer, root, item } = findItemForEdit(project, itemId)
  if (item !== root) throw new Error('Only a top-level item moves between rows')
  const staysOnRow = placement.kind === 'layer' && placement.layerId === layer.id
  // A transition leads into the next clip of the row, so leaving the row ends it. On the same row
  // it stays on the clip that is inserted again.
  const transition = isVisualClip(item) && !staysOnRow ? item.transitionOut : undefined
  const moved = transition ? withoutTransition(item) : item
  const left: DroppedTransition[] = transition
    ? [{ clipId: item.id, transition, reason: 'separated' }]
    : []
  const remaining = takeOut(project, layer, item)
  const placed = insertItemOnLayer(project, remaining, placement, { ...moved, startTicks })
  return { project: placed.project, dropped: [...left, ...placed.dropped] }
}

/** Moves one item in time and nothing else, so that a row may be out of order until others follow. */
export function moveItemStart(project: Composition, itemId: string, startTicks: Tick): EditResult {
  expectOnFrameGrid(project, startTicks)
  const found = findItemForEdit(project, itemId)
  const { layer, root, item } = found
  // Applies the shift to the item's own start, which may count from another origin than the found
  // one: own start 10, found start 110 and target 130 give 30.
  const moved = startingAt(item, item.startTicks + startTicks - found.startTicks)
  // Matches by identity, so the item must be the very object that was found, not a copy.
  const items = changeInRoot(layer, root, (each) => [each === item ? moved : each])
  const dropped: DroppedTransition[] = []
  const reconciled = mapLayers(project, (each) =>
    each.id === layer.id
      ? { ...each, clips: reconcileTransitions(items, dropped, each.clips) }
      : each,
  )
  return { project: reconciled, dropped }
}
