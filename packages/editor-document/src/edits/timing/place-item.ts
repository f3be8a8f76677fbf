/*
 * Puts an item on a row and returns the new project together with the transitions that the change
 * has cost. An edit that takes an item out first passes the untouched project as `base`, since
 * free layer ids and the comparison of rows need the state from before the removal. The target row
 * is found or created, then checked for its lock and for the kind of item, and only then do its
 * clips get new starts. Last, the rows whose clips differ from `base` have their transitions
 * reconciled.
 */
import { itemDurationTicks } from '../../evaluation/index.ts'
import {
  allLayers,
  type Composition,
  type Layer,
  type TimelineItem,
  mapLayers,
} from '../../items/index.ts'
import { expectUnlocked } from '../find-item.ts'
import { expectOnFrameGrid } from '../frame-grid.ts'
import { dropEmptyLayers, isMainLayer, layerAcceptsItem } from '../layer-roles.ts'
import { replaceLayerItems } from '../map-items.ts'
import type { DroppedTransition, EditResult, ItemPlacement } from '../project-edit.ts'
import { reconcileTransitions } from '../reconcile-transitions.ts'
import { startingAt } from './starting-at.ts'
import { keepWholeFrameStarts, nextStartFor } from './whole-frame-starts.ts'

/**
 * The project is its own `base` here: nothing was taken out beforehand, so only rows that the
 * insertion touches count as changed.
 */
export function placeItem(
  project: Composition,
  placement: ItemPlacement,
  item: TimelineItem,
): EditResult {
  return insertItemOnLayer(project, project, placement, item)
}

/** Places an item that may have been taken out of the project before; `base` still holds it. */
export function insertItemOnLayer(
  base: Composition,
  project: Composition,
  placement: ItemPlacement,
  item: TimelineItem,
): EditResult {
  expectOnFrameGrid(project, item.startTicks)
  return insertItemAnywhere(base, project, placement, item)
}

/** For an item that keeps its place, which may lie between two frames. */
export function insertItemAnywhere(
  base: Composition,
  project: Composition,
  placement: ItemPlacement,
  item: TimelineItem,
): EditResult {
  const { project: prepared, layerId } = prepareLayer(base, project, placement)
  const layer = allLayers(prepared).find(({ id }) => id === layerId)
  // An unknown id in a placement of kind 'layer' is caught here, as prepareLayer passes it on
  // unchecked.
  if (!layer) throw new Error(`Missing layer ${layerId}`)
  expectUnlocked(layer)
  if (!layerAcceptsItem(prepared, layer, item)) {
    throw new Error(`Layer ${layerId} does not take a ${item.kind} item`)
  }
  const clips = isMainLayer(prepared, layer)
    ? insertWithRipple(layer.clips, item)
    : insertWithPush(prepared, layer.clips, item)
  return reconcileChangedLayers(base, replaceLayerItems(prepared, layerId, clips))
}

function prepareLayer(
  base: Composition,
  project: Composition,
  placement: ItemPlacement,
): { project: Composition; layerId: string } {
  if (placement.kind === 'layer') return { project, layerId: placement.layerId }
  const { next, side } = placement
  // Without this check withCreated would find no place for the new row, and its id would point to
  // nothing.
  if (!allLayers(project).some(({ id }) => id === next)) throw new Error(`Missing layer ${next}`)
  // The id must be free in `base` too, or reconcileChangedLayers would compare the new row with
  // the clips of another one.
  const created: Layer = { id: freeLayerId(base), clips: [] }
  const withCreated = (layers: Layer[]) =>
    layers.flatMap((layer) => {
      if (layer.id !== next) return [layer]
      // Above means later in the array, so a row on the upper side goes behind `next`.
      return side === 'above' ? [layer, created] : [created, layer]
    })
  const { layers, layersAboveCaptions } = project.timeline
  const timeline = {
    ...project.timeline,
    layers: withCreated(layers),
    ...(layersAboveCaptions && { layersAboveCaptions: withCreated(layersAboveCaptions) }),
  }
  return { project: { ...project, timeline }, layerId: created.id }
}

function freeLayerId(base: Composition): string {
  // What was cut from a row that has gone since would return into another one of its name.
  const layers = [...allLayers(base), ...(base.timeline.cutMaterial?.layers ?? [])]
  const taken = new Set(layers.map(({ id }) => id))
  // With `main` and `layer-3` taken, the count gives 3, the loop finds it in use and the new row
  // becomes `layer-4`.
  let number = taken.size + 1
  while (taken.has(`layer-${number}`)) number++
  return `layer-${number}`
}

/** The main row has no gaps: the item follows what starts before it, and the rest moves on. */
function insertWithRipple(items: readonly TimelineItem[], inserted: TimelineItem): TimelineItem[] {
  const length = itemDurationTicks(inserted)
  const before = items.filter((item) => item.startTicks < inserted.startTicks)
  const after = items.filter((item) => item.startTicks >= inserted.startTicks)
  // Needs items in start order. With clips at 0–4 and 4–6, two seconds dropped at 3 go to 4–6 and
  // the second clip to 6–8; with nothing before it the item starts at 0, wherever it was dropped.
  const last = before.at(-1)
  const startTicks = last ? last.startTicks + itemDurationTicks(last) : 0
  return [
    ...before,
    startingAt(inserted, startTicks),
    ...after.map((item) => startingAt(item, item.startTicks + length)),
  ]
}

/** Elsewhere the item keeps its start and pushes what is in its way. */
function insertWithPush(
  project: Composition,
  items: readonly TimelineItem[],
  inserted: TimelineItem,
): TimelineItem[] {
  const from = nextStartFor(project, inserted, inserted.startTicks)
  const to = from + itemDurationTicks(inserted)
  const cleared = items.map((item) => {
    // Both comparisons are strict, so a clip that only touches the inserted one stays.
    const overlaps = item.startTicks < to && item.startTicks + itemDurationTicks(item) > from
    return { item, startTicks: overlaps ? to : item.startTicks }
  })
  // The sort is stable, so clips that were all set to `to` keep their order among themselves.
  cleared.sort((one, other) => one.startTicks - other.startTicks)

  let cursor = to
  const pushed = cleared.map(({ item, startTicks }) => {
    // Clips before the item, or beyond the end of the last pushed one, stay. With 2–4 inserted
    // among 1–3, 3–5 and 9–10, the first two go to 4–6 and 6–8, and the third is out of reach of
    // the cursor at 8.
    if (startTicks < from || startTicks > cursor) return startingAt(item, startTicks)
    const moved = startingAt(item, nextStartFor(project, item, cursor))
    cursor = moved.startTicks + itemDurationTicks(moved)
    return moved
  })
  const place = pushed.findIndex((item) => item.startTicks >= from)
  return pushed.toSpliced(place === -1 ? pushed.length : place, 0, startingAt(inserted, from))
}

function reconcileChangedLayers(base: Composition, project: Composition): EditResult {
  const earlierItems = new Map(allLayers(base).map(({ id, clips }) => [id, clips]))
  const dropped: DroppedTransition[] = []
  const reconciled = mapLayers(project, (layer) => {
    const earlier = earlierItems.get(layer.id)
    // Compares arrays by identity: a row that no step replaced still has the array of `base`. A
    // created row has no earlier clips and is always reconciled.
    if (earlier === layer.clips) return layer
    const clips = isMainLayer(project, layer)
      ? keepWholeFrameStarts(project, layer.clips)
      : layer.clips
    return { ...layer, clips: reconcileTransitions(clips, dropped, earlier) }
  })
  return { project: dropEmptyLayers(reconciled), dropped }
}
