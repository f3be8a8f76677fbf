/*
 * Cuts a clip or a group in two at a time of the timeline. The new id and the frame grid are
 * checked first, then the time becomes an offset from the item's own start. The right part goes on
 * in the content where the left one stops, and both take the item's place in its row or group. Cut
 * material recorded for the item is handed over before transitions are reconciled on the rows.
 */
import { itemDurationTicks, walkItems } from '../../evaluation/index.ts'
import {
  allLayers,
  type Clip,
  type Composition,
  type GroupItem,
  isVisualClip,
  type TimelineItem,
  mapLayers,
} from '../../items/index.ts'
import { frameDurationTicks, type Tick } from '../../time.ts'
import { findItemForEdit } from '../find-item.ts'
import { expectOnFrameGrid, frameFrom, nearestFrame } from '../frame-grid.ts'
import { changeInRoot, replaceLayerItems, withNewIds } from '../map-items.ts'
import type { DroppedTransition, EditResult } from '../project-edit.ts'
import { reconcileTransitions, withoutTransition } from '../reconcile-transitions.ts'
import { partOfClip } from './clip-parts.ts'

/** Cuts an item in two at a time of the timeline; the right part gets the new id. */
export function splitItem(
  project: Composition,
  itemId: string,
  atTicks: Tick,
  newId: string,
): EditResult {
  const { layer, root, item, startTicks } = findItemForEdit(project, itemId)
  if (item.kind === 'effect') throw new Error('This item is not a visual clip')
  const takenIds = allItemIds(project)
  if (!newId || takenIds.has(newId)) throw new Error('Split requires a new unique clip ID')
  expectOnFrameGrid(project, atTicks)
  // `startTicks` is the place on the timeline; `item.startTicks` would be wrong for a child, which
  // counts from its group.
  const offset = offsetOfCut(project, item, atTicks - startTicks)
  if (offset <= 0 || offset >= itemDurationTicks(item)) {
    throw new Error('Split must be inside the clip')
  }
  const parts =
    item.kind === 'group'
      ? splitGroup(item, offset, newId, takenIds)
      : splitClip(item, offset, newId)

  const items = changeInRoot(layer, root, (each) => (each === item ? parts : [each]))
  const dropped: DroppedTransition[] = []
  const divided = withSplitEnd(replaceLayerItems(project, layer.id, items), itemId, offset, newId)
  const reconciled = mapLayers(divided, (each) => ({
    ...each,
    clips: reconcileTransitions(each.clips, dropped),
  }))
  return { project: reconciled, dropped }
}

/** The end that a cut took from the item now belongs to its right part. */
function withSplitEnd(
  project: Composition,
  itemId: string,
  offset: Tick,
  newId: string,
): Composition {
  const { cutMaterial } = project.timeline
  if (!cutMaterial?.ends.some(({ id }) => id === itemId)) return project
  const ends = cutMaterial.ends.flatMap((end) => {
    if (end.id !== itemId) return [end]
    // A recorded length shrinks by what the left part took: 100 ticks cut at 40 leave 60, and
    // never less than 1. An absent length stays absent.
    const [was, is] = [end.was, end.is].map(({ durationTicks, ...rest }) => ({
      ...rest,
      ...(durationTicks && { durationTicks: Math.max(1, durationTicks - offset) }),
    }))
    const right = { ...end, id: newId, startTicks: end.startTicks + offset, was: was!, is: is! }
    return [{ ...end, was: {}, is: {} }, right]
  })
  const timeline = { ...project.timeline, cutMaterial: { ...cutMaterial, ends } }
  return { ...project, timeline }
}

function allItemIds(project: Composition): Set<string> {
  const ids = new Set<string>()
  for (const { clips } of allLayers(project)) {
    for (const { item } of walkItems(clips)) ids.add(item.id)
  }
  return ids
}

/**
 * A video that starts between two frames still shows whole ones, counted from its own start. Cut
 * less than a frame from its edge, it leaves one frame there.
 */
function offsetOfCut(project: Composition, item: TimelineItem, offset: Tick): Tick {
  // An offset outside the video is returned as it is, so that splitItem refuses it and does not
  // clamp it into range.
  if (item.kind !== 'video' || offset <= 0 || offset >= item.durationTicks) return offset
  const frameTicks = frameDurationTicks(project.timeline.fps)
  const lastCut = frameFrom(project, item.durationTicks) - frameTicks
  // In a video of 100 frames, a cut at 99.5 is held at 99 and leaves one frame on the right.
  return Math.min(Math.max(nearestFrame(project, offset), frameTicks), lastCut)
}

function splitGroup(
  group: GroupItem,
  offset: Tick,
  newId: string,
  takenIds: ReadonlySet<string>,
): GroupItem[] {
  const copy = withNewIds(group, newId)
  // The copied children get ids of their own, made from the new one, and these may be taken even
  // when `newId` is free.
  for (const { item } of walkItems(copy.children)) {
    if (takenIds.has(item.id)) throw new Error(`Split requires a new unique child ID ${item.id}`)
  }
  // Both parts hold all the children and differ in the window they show: a group of 4 s cut at 1 s
  // gives a right part of 3 s whose content begins 1 s later.
  const right = {
    ...copy,
    startTicks: group.startTicks + offset,
    durationTicks: itemDurationTicks(group) - offset,
    contentInTicks: group.contentInTicks + offset,
  }
  return [{ ...group, durationTicks: offset }, right]
}

function splitClip(clip: Clip, offset: Tick, newId: string): TimelineItem[] {
  const left = partOfClip(clip, 0, offset)
  const right = partOfClip(clip, offset, clip.durationTicks)
  // The left part no longer meets the next clip, so the outgoing transition stays with the right
  // one alone.
  return [isVisualClip(left) ? withoutTransition(left) : left, { ...right, id: newId }]
}
