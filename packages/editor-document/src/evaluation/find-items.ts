import {
  allLayers,
  type Clip,
  type Composition,
  type Layer,
  type TimelineItem,
} from '../items/index.ts'
import type { Tick } from '../time.ts'
import { itemDurationTicks } from './item-duration.ts'
import { isHidden, walkItems } from './walk-items.ts'

export type ItemHit = { layer: Layer; layerIndex: number; item: TimelineItem; itemIndex: number }

/** The shown items on the rows at a time; a group counts as one item. */
export function itemsAtTick(project: Composition, ticks: Tick): ItemHit[] {
  const hits: ItemHit[] = []
  for (const [layerIndex, layer] of allLayers(project).entries()) {
    if (layer.hidden) continue
    for (const [itemIndex, item] of layer.clips.entries()) {
      const isUnder = item.startTicks <= ticks && ticks < item.startTicks + itemDurationTicks(item)
      if (isUnder && !isHidden(item)) hits.push({ layer, layerIndex, item, itemIndex })
    }
  }
  return hits
}

export type LocatedItem = {
  layer: Layer
  /** The item of the row that the item is, or stands in. */
  root: TimelineItem
  item: TimelineItem
  startTicks: Tick
}

export function locateItem(project: Composition, itemId: string): LocatedItem | undefined {
  for (const layer of allLayers(project)) {
    for (const root of layer.clips) {
      if (root.id === itemId) return { layer, root, item: root, startTicks: root.startTicks }
      if (root.kind !== 'group') continue
      for (const { item, startTicks } of walkItems([root])) {
        if (item.id === itemId) return { layer, root, item, startTicks }
      }
    }
  }
  return undefined
}

/** The clip with an id at any depth; groups and row effects are no clips. */
export function findClip(project: Composition, clipId: string): Clip | undefined {
  const item = locateItem(project, clipId)?.item
  return item?.kind === 'group' || item?.kind === 'effect' ? undefined : item
}
