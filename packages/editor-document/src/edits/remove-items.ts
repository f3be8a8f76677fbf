/*
 * Removes items from a composition by id, wherever they sit in nested groups, and reports the
 * transitions dropped on the way. The exported functions end in removeFromLayers, which works in
 * two passes. The first replaces top-level items in a map keyed by the original objects, and the
 * second rebuilds each touched row once and passes its length changes to shiftAfterChanges. An
 * unknown id or a locked row throws in the first pass, before a new project is built.
 */
import { itemDurationTicks, walkItems } from '../evaluation/index.ts'
import { allLayers, type Composition, type Layer, type TimelineItem } from '../items/index.ts'
import { expectUnlocked } from './find-item.ts'
import { dropEmptyLayers } from './layer-roles.ts'
import { mapClipsDeep } from './map-items.ts'
import type { DroppedTransition, EditResult } from './project-edit.ts'
import { type LengthChange, shiftAfterChanges } from './shift-after-edit.ts'

/**
 * Unlike removeItems, this does not call dropEmptyLayers, so the caller gets the project as the
 * shift left it.
 */
export function removeItem(project: Composition, itemId: string): EditResult {
  return removeFromLayers(project, [itemId])
}

export function removeItems(project: Composition, itemIds: readonly string[]): EditResult {
  const { project: remaining, dropped } = removeFromLayers(project, itemIds)
  return { project: dropEmptyLayers(remaining), dropped }
}

/** Removes every clip that shows or plays an asset; what only decorates with it stays. */
export function removeMediaClips(project: Composition, assetId: string): EditResult {
  const itemIds = allLayers(project).flatMap(({ clips }) => idsPresenting(clips, assetId))
  return removeItems(project, itemIds)
}

/** Takes the items out one after another, but moves what follows them only once. */
function removeFromLayers(project: Composition, itemIds: readonly string[]): EditResult {
  const owners = ownersOf(project)
  // Keys are the original roots; undefined means the root is gone, while a missing key means it is
  // untouched. That is why lookups test has() before get().
  const changedRoots = new Map<TimelineItem, TimelineItem | undefined>()
  const changedLayers = new Set<Layer>()
  for (const itemId of itemIds) {
    const owner = owners.get(itemId)
    if (!owner) throw new Error(`Missing clip ${itemId}`)
    const { layer, root } = owner
    expectUnlocked(layer)
    // Starts from the result of earlier ids, so two removals inside one group add up.
    const current = changedRoots.has(root) ? changedRoots.get(root) : root
    const [changed] = current ? withoutItem(current, itemId) : []
    // Also catches an id whose root went earlier in the list: both sides are then undefined.
    if (changed === current) throw new Error(`Missing clip ${itemId}`)
    changedRoots.set(root, changed)
    changedLayers.add(layer)
  }

  const dropped: DroppedTransition[] = []
  let remaining = project
  for (const layer of changedLayers) {
    const changes: LengthChange[] = []
    const items = layer.clips.flatMap((root) => {
      if (!changedRoots.has(root)) return [root]
      const changed = changedRoots.get(root)
      const length = changed ? itemDurationTicks(changed) : 0
      // Places and lengths are those before the edit: a root at 100 lasting 40 gives -40 when
      // removed, or -15 when its group shrinks to 25.
      changes.push({ startTicks: root.startTicks, ticks: length - itemDurationTicks(root) })
      return changed ? [changed] : []
    })
    const result = shiftAfterChanges(remaining, layer, items, changes)
    remaining = result.project
    dropped.push(...result.dropped)
  }
  return { project: remaining, dropped }
}

type Owner = { layer: Layer; root: TimelineItem }

/** The row and the top-level item that hold each item. */
function ownersOf(project: Composition): Map<string, Owner> {
  const owners = new Map<string, Owner>()
  for (const layer of allLayers(project)) {
    for (const root of layer.clips) {
      const owner = { layer, root }
      owners.set(root.id, owner)
      if (root.kind !== 'group') continue
      for (const { item } of walkItems(root.children)) owners.set(item.id, owner)
    }
  }
  return owners
}

function withoutItem(root: TimelineItem, itemId: string): TimelineItem[] {
  return mapClipsDeep([root], (item) => (item.id === itemId ? [] : [item]))
}

function idsPresenting(items: readonly TimelineItem[], assetId: string): string[] {
  const ids: string[] = []
  for (const item of items) {
    // A group is never listed itself, only the matching items inside it.
    if (item.kind === 'group') ids.push(...idsPresenting(item.children, assetId))
    else if (presentsAsset(item, assetId)) ids.push(item.id)
  }
  return ids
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
