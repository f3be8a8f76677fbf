import { itemDurationTicks, type LocatedItem } from '../../evaluation/index.ts'
import type { Composition, Layer, TimelineItem } from '../../items/index.ts'
import type { Tick } from '../../time.ts'
import { isMainLayer } from '../layer-roles.ts'
import { changeInRoot, replaceLayerItems } from '../map-items.ts'
import type { DroppedTransition, EditResult } from '../project-edit.ts'
import { reconcileTransitions } from '../reconcile-transitions.ts'
import { startingAt } from './starting-at.ts'
import { keepWholeFrameStarts } from './whole-frame-starts.ts'

/** By how much a top-level item became longer or shorter, and where it started. */
export type LengthChange = { startTicks: Tick; ticks: Tick }

/**
 * Puts a row's new items in place after one of them changed its length: on the main row everything
 * after it follows, elsewhere nothing moves.
 */
export function shiftAfterEdit(
  project: Composition,
  layer: Layer,
  items: readonly TimelineItem[],
  startTicks: Tick,
  lengthChangeTicks: Tick,
): EditResult {
  return shiftAfterChanges(project, layer, items, [{ startTicks, ticks: lengthChangeTicks }])
}

/** Puts an item in the place of another one, at any depth; later main-row items follow its length. */
export function replaceWithShift(
  project: Composition,
  { layer, root, item }: LocatedItem,
  replacement: TimelineItem,
): EditResult {
  const items = changeInRoot(layer, root, (each) => [each === item ? replacement : each])
  const changedRoot = items[layer.clips.indexOf(root)]!
  const lengthChange = itemDurationTicks(changedRoot) - itemDurationTicks(root)
  return shiftAfterEdit(project, layer, items, root.startTicks, lengthChange)
}

/** Puts new items in place after several of them changed their length, told in start order. */
export function shiftAfterChanges(
  project: Composition,
  layer: Layer,
  items: readonly TimelineItem[],
  changes: readonly LengthChange[],
): EditResult {
  const shifted = isMainLayer(project, layer)
    ? keepWholeFrameStarts(project, ripple(items, changes))
    : items
  const dropped: DroppedTransition[] = []
  const clips = reconcileTransitions(shifted, dropped, layer.clips)
  return { project: replaceLayerItems(project, layer.id, clips), dropped }
}

function ripple(items: readonly TimelineItem[], changes: readonly LengthChange[]): TimelineItem[] {
  let passed = 0
  let shiftTicks = 0
  return items.map((item) => {
    while (passed < changes.length && changes[passed]!.startTicks < item.startTicks) {
      shiftTicks += changes[passed]!.ticks
      passed++
    }
    return startingAt(item, item.startTicks + shiftTicks)
  })
}
