/*
 * Takes items out of rows, also from inside groups, and finds the clips that use a media asset.
 * Removal first works out what remains of each top-level item concerned, then goes row by row and
 * hands the remaining items with their length changes to shiftAfterChanges, which closes up the
 * main row. The result of one row is the input for the next, and lost transitions gather in one
 * list. Removing the clips of an asset also clears the cut material that refers to it.
 */
import { itemDurationTicks, walkItems } from '../../evaluation/index.ts'
import {
  allLayers,
  type Composition,
  type Layer,
  type TimelineItem,
  mapClipsDeep,
} from '../../items/index.ts'
import { expectUnlocked } from '../find-item.ts'
import { dropEmptyLayers } from '../layer-roles.ts'
import type { DroppedTransition, EditResult } from '../project-edit.ts'
import { type LengthChange, shiftAfterChanges } from './shift-after-edit.ts'

/**
 * Unlike removeItems, this does not drop a row that has become empty.
 */
export function removeItem(project: Composition, itemId: string): EditResult {
  return removeFromLayers(project, [itemId])
}

/** Removes several items at once; `dropped` tells what the clips that stay have lost. */
export function removeItems(project: Composition, itemIds: readonly string[]): EditResult {
  const { project: remaining, dropped } = removeFromLayers(project, itemIds)
  return { project: dropEmptyLayers(remaining), dropped }
}

/** The clips that show or play an asset, and not those that only decorate with it. */
export function mediaClipIds(project: Composition, assetId: string): string[] {
  return allLayers(project).flatMap(({ clips }) => idsPresenting(clips, assetId))
}

export function removeMediaClips(project: Composition, assetId: string): EditResult {
  return removeItems(withoutCutUses(project, assetId), mediaClipIds(project, assetId))
}

/** What was cut may not come back without its media. */
function withoutCutUses(project: Composition, assetId: string): Composition {
  const { cutMaterial } = project.timeline
  if (!cutMaterial) return project
  // Searches the serialised record, so a use at any depth is found. The closing quote keeps `film`
  // from matching `film2`, and quotes inside a text are escaped, so its words cannot match.
  const use = `"assetId":${JSON.stringify(assetId)}`
  const isFree = (record: unknown) => !JSON.stringify(record).includes(use)
  const layers = cutMaterial.layers.map((row) => ({ ...row, clips: row.clips.filter(isFree) }))
  const scenes = cutMaterial.scenes.filter(isFree)
  const ends = cutMaterial.ends.filter(isFree)
  const timeline = { ...project.timeline, cutMaterial: { ...cutMaterial, layers, scenes, ends } }
  return { ...project, timeline }
}

/** What follows the items moves only once, however many go. */
function removeFromLayers(project: Composition, itemIds: readonly string[]): EditResult {
  const changedRoots = rootsWithout(project, itemIds)
  const dropped: DroppedTransition[] = []
  let remaining = project
  // Walks the rows of the original project, whose items are the keys of `changedRoots`; each row
  // is replaced once, so its clips are still current when its turn comes.
  for (const layer of allLayers(project)) {
    const changes: LengthChange[] = []
    const items = layer.clips.flatMap((root) => {
      const left = changedRoots.get(root)
      if (!left) return [root]
      const length = left.reduce((total, item) => total + itemDurationTicks(item), 0)
      // The change is negative when the item got shorter: a clip at 0–4 that goes entirely gives
      // -4, and one at 4 then moves to 0. Going through the clips in row order gives the start
      // order that shiftAfterChanges asks for.
      changes.push({ startTicks: root.startTicks, ticks: length - itemDurationTicks(root) })
      return left
    })
    // A row that loses nothing is left out and so keeps its own clip array.
    if (changes.length === 0) continue
    const result = shiftAfterChanges(remaining, layer, items, changes)
    remaining = result.project
    dropped.push(...result.dropped)
  }
  return { project: remaining, dropped }
}

/** What is left of each top-level item from which the items are taken, one after another. */
function rootsWithout(
  project: Composition,
  itemIds: readonly string[],
): Map<TimelineItem, TimelineItem[]> {
  const owners = ownersOf(project)
  const changedRoots = new Map<TimelineItem, TimelineItem[]>()
  for (const itemId of itemIds) {
    const owner = owners.get(itemId)
    if (!owner) throw new Error(`Missing clip ${itemId}`)
    expectUnlocked(owner.layer)
    // Starts from what earlier ids have left, so two children taken from one group both stay out.
    const current = changedRoots.get(owner.root) ?? [owner.root]
    const left = mapClipsDeep(current, (item) => (item.id === itemId ? [] : [item]))
    // Relies on mapClipsDeep returning the same object when nothing in it changed. An id given
    // twice therefore throws, and so does a child whose group went before it: both sides are then
    // undefined.
    if (left[0] === current[0]) throw new Error(`Missing clip ${itemId}`)
    changedRoots.set(owner.root, left)
  }
  return changedRoots
}

/**
 * For an item inside a group, `root` is the top-level group and not the item itself.
 */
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

/**
 * Goes down into groups and lists the clips in them, never the group, so its other children
 * survive a removal.
 */
function idsPresenting(items: readonly TimelineItem[], assetId: string): string[] {
  const ids: string[] = []
  for (const item of items) {
    if (item.kind === 'group') ids.push(...idsPresenting(item.children, assetId))
    else if (presentsAsset(item, assetId)) ids.push(item.id)
  }
  return ids
}

function presentsAsset(item: TimelineItem, assetId: string): boolean {
  switch (item.kind) {
    case 'video':
      // A video also counts when only its sound comes from the asset.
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
