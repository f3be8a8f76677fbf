import { itemDurationTicks, walkItems } from '../evaluation/index.ts'
import { allLayers, type Composition, type Layer, type TimelineItem } from '../items/index.ts'
import type { Tick } from '../time.ts'
import { findItemForEdit } from './find-item.ts'
import { keepVideosOnGrid } from './frame-grid.ts'
import { dropEmptyLayers, isMainLayer } from './layer-roles.ts'
import { changeInRoot, replaceLayerItems } from './map-items.ts'
import type { DroppedTransition, EditResult } from './project-edit.ts'
import { reconcileTransitions } from './reconcile-transitions.ts'
import { startingAt } from './starting-at.ts'

/**
 * Puts a row's new items in place after one of them changed its length: on the main row everything
 * after it follows, elsewhere nothing moves.
 */
export function shiftAfterEdit(
  project: Composition,
  layer: Layer,
  items: readonly TimelineItem[],
  changedStartTicks: Tick,
  lengthChangeTicks: Tick,
): EditResult {
  const shifted = isMainLayer(project, layer)
    ? keepVideosOnGrid(
        items.map((item) =>
          item.startTicks > changedStartTicks
            ? startingAt(item, item.startTicks + lengthChangeTicks)
            : item,
        ),
        layer.clips,
        project.timeline.fps,
      )
    : items
  const dropped: DroppedTransition[] = []
  const clips = reconcileTransitions(shifted, dropped, layer.clips)
  return { project: replaceLayerItems(project, layer.id, clips), dropped }
}

export function removeItem(project: Composition, itemId: string): EditResult {
  const { layer, root } = findItemForEdit(project, itemId)
  const items = changeInRoot(layer, root, (item) => (item.id === itemId ? [] : [item]))
  const changedRoot = items.find(({ id }) => id === root.id)
  const length = changedRoot ? itemDurationTicks(changedRoot) : 0
  return shiftAfterEdit(project, layer, items, root.startTicks, length - itemDurationTicks(root))
}

export function removeItems(project: Composition, itemIds: readonly string[]): EditResult {
  const dropped: DroppedTransition[] = []
  let remaining = project
  for (const itemId of itemIds) {
    const result = removeItem(remaining, itemId)
    remaining = result.project
    dropped.push(...result.dropped)
  }
  return { project: dropEmptyLayers(remaining), dropped }
}

/** Removes every clip that shows or plays an asset; what only decorates with it stays. */
export function removeMediaClips(project: Composition, assetId: string): EditResult {
  const itemIds = allLayers(project)
    .flatMap(({ clips }) => [...walkItems(clips)])
    .filter(({ item }) => presentsAsset(item, assetId))
    .map(({ item }) => item.id)
  return removeItems(project, itemIds)
}

function presentsAsset(item: TimelineItem, assetId: string): boolean {
  switch (item.kind) {
    case 'video':
      return item.video.assetId === assetId || item.audio?.assetId === assetId
    case 'audio':
      return item.audio.assetId === assetId
    case 'image':
      return item.image.assetId === assetId
    case 'gif':
      return item.gif.assetId === assetId
    case 'lottie':
      return item.lottie.assetId === assetId
    case 'text':
    case 'group':
    case 'effect':
      return false
  }
}
