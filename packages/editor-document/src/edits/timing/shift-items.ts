/*
 * Moves chosen items by one common offset and makes room for them on their rows. In each row the
 * moving items get their new starts first; the others are then walked in time order and pushed
 * behind whatever they overlap, be it a moved item or a neighbour that was pushed before them. The
 * merged list is sorted again before its transitions are reconciled.
 */
import { itemDurationTicks } from '../../evaluation/index.ts'
import { type Composition, type TimelineItem, mapLayers } from '../../items/index.ts'
import type { Tick } from '../../time.ts'
import { expectUnlocked } from '../find-item.ts'
import { dropEmptyLayers, isMainLayer } from '../layer-roles.ts'
import type { DroppedTransition, EditResult } from '../project-edit.ts'
import { reconcileTransitions } from '../reconcile-transitions.ts'
import { startingAt } from './starting-at.ts'
import { nextStartFor } from './whole-frame-starts.ts'

/**
 * Moves items along their rows, all at once and by the same time, pushing what is in their way.
 * Items of the main row stay where they are.
 */
export function shiftItems(
  project: Composition,
  itemIds: Iterable<string>,
  deltaTicks: Tick,
): EditResult {
  const ids = new Set(itemIds)
  const dropped: DroppedTransition[] = []
  const shifted = mapLayers(project, (layer) => {
    // Only top-level ids match; one inside a group, or an unknown one, is passed over without an
    // error.
    const moving = isMainLayer(project, layer) ? [] : layer.clips.filter(({ id }) => ids.has(id))
    if (moving.length === 0) return layer
    expectUnlocked(layer)
    const moved = moving.map((item) =>
      startingAt(item, nextStartFor(project, item, item.startTicks + deltaTicks)),
    )
    const staying = layer.clips.filter(({ id }) => !ids.has(id))
    const items = [...moved, ...pushedPast(project, moved, staying)]
    items.sort((one, other) => one.startTicks - other.startTicks)
    return { ...layer, clips: reconcileTransitions(items, dropped, layer.clips) }
  })
  return { project: dropEmptyLayers(shifted), dropped }
}

const endOf = (item: TimelineItem): Tick => item.startTicks + itemDurationTicks(item)

/** Both lists are in time order. */
function pushedPast(
  project: Composition,
  obstacles: readonly TimelineItem[],
  items: readonly TimelineItem[],
): TimelineItem[] {
  let passed = 0
  let pushedUntil = 0
  return items.map((item) => {
    let start = item.startTicks
    if (start < pushedUntil) start = nextStartFor(project, item, pushedUntil)
    // The index never goes back: an obstacle it has passed ends at or before this item's start, so
    // it cannot meet a later item either.
    for (; passed < obstacles.length; passed++) {
      const obstacle = obstacles[passed]!
      if (obstacle.startTicks >= start + itemDurationTicks(item)) break
      if (endOf(obstacle) > start) start = nextStartFor(project, item, endOf(obstacle))
    }
    if (start !== item.startTicks) pushedUntil = start + itemDurationTicks(item)
    return startingAt(item, start)
  })
}
