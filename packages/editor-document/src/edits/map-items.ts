import { findClip } from '../evaluation/index.ts'
import {
  type Clip,
  type Composition,
  isVisualClip,
  type Layer,
  mapClipsDeep,
  mapLayers,
  type TimelineItem,
} from '../items/index.ts'
import { findItemForEdit } from './find-item.ts'

export function replaceLayerItems(
  project: Composition,
  layerId: string,
  clips: TimelineItem[],
): Composition {
  return mapLayers(project, (layer) => (layer.id === layerId ? { ...layer, clips } : layer))
}

/** The items of a row with a change at any depth of one of them. */
export function changeInRoot(
  { clips }: Layer,
  root: TimelineItem,
  change: (item: TimelineItem) => readonly TimelineItem[],
): TimelineItem[] {
  return clips.toSpliced(clips.indexOf(root), 1, ...mapClipsDeep([root], change))
}

/** Changes one item of any kind at any depth. */
export function updateItem(
  project: Composition,
  itemId: string,
  change: (item: TimelineItem) => TimelineItem,
): Composition {
  const { layer, root, item } = findItemForEdit(project, itemId)
  const changed = change(item)
  const clips = changeInRoot(layer, root, (each) => [each === item ? changed : each])
  return replaceLayerItems(project, layer.id, clips)
}

/** Changes one clip at any depth; groups and row effects are no clips. */
export function updateClip(
  project: Composition,
  clipId: string,
  change: (clip: Clip) => TimelineItem,
): Composition {
  const clip = findClip(project, clipId)
  if (!clip) throw new Error(`Missing clip ${clipId}`)
  return updateItem(project, clipId, () => change(clip))
}

export function replaceClip(
  project: Composition,
  clipId: string,
  replacement: TimelineItem,
): Composition {
  return updateClip(project, clipId, () => replacement)
}

/** A copy that can stand beside the original. */
export function withNewIds<Item extends TimelineItem>(item: Item, newId: string): Item {
  const copy = { ...withChildIds(item, newId), id: newId }
  if (isVisualClip(copy)) delete copy.transitionOut
  return copy
}

function withChildIds<Item extends TimelineItem>(item: Item, newId: string): Item {
  if (item.kind !== 'group') return item
  const children = item.children.map((child) => ({
    ...withChildIds(child, newId),
    id: `${newId}/${child.id}`,
  }))
  return { ...item, children }
}
