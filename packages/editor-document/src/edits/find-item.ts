/*
 * Looks up items by their id in two ways. The lookup for edits goes through locateItem and throws
 * when the item is missing or its row is locked; the other scans just the items directly on the
 * rows, ignores locks and returns undefined without a match.
 */
import { type LocatedItem, locateItem } from '../evaluation/index.ts'
import { allLayers, type Composition, type Layer, type TimelineItem } from '../items/index.ts'

export function findItemForEdit(project: Composition, itemId: string): LocatedItem {
  const located = locateItem(project, itemId)
  if (!located) throw new Error(`Missing clip ${itemId}`)
  expectUnlocked(located.layer)
  return located
}

export function expectUnlocked(layer: Layer): void {
  if (layer.locked) throw new Error('Layer is locked')
}

/** An item that stands on a row itself, whether the row is locked or not. */
export function findClipOnLayers(
  project: Composition,
  itemId: string,
): { layer: Layer; item: TimelineItem } | undefined {
  for (const layer of allLayers(project)) {
    const item = layer.clips.find(({ id }) => id === itemId)
    if (item) return { layer, item }
  }
  return undefined
}
