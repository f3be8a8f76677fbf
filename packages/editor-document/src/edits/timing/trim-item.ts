import { childrenEndTicks, itemDurationTicks } from '../../evaluation/index.ts'
import { type Composition, isHeardClip, type TimelineItem } from '../../items/index.ts'
import { frameDurationTicks, type Tick } from '../../time.ts'
import { findItemForEdit } from '../find-item.ts'
import { expectWholeFrames, frameFrom, frameUntil } from '../frame-grid.ts'
import { isMainLayer } from '../layer-roles.ts'
import type { EditResult } from '../project-edit.ts'
import { withFittingCaptions } from './caption-span.ts'
import { replaceWithShift } from './shift-after-edit.ts'

export type ItemEdge = 'start' | 'end'

/** The length of a medium by its asset id. */
export type MediaDurationLookup = (assetId: string) => Tick

export type TrimLimits = { fromTicks: Tick; toTicks: Tick }

/** The content before the start and after the end of an item, as long as it plays. */
function contentRoomOf(
  item: TimelineItem,
  durationOf: MediaDurationLookup,
): { before: number; after: number } {
  if (item.kind === 'group') {
    const rest = childrenEndTicks(item.children) - item.contentInTicks - itemDurationTicks(item)
    return { before: Math.max(0, item.contentInTicks), after: Math.max(0, rest) }
  }
  if (!isHeardClip(item)) return { before: Infinity, after: Infinity }
  const { assetId } = item.kind === 'video' ? item.video : item.audio
  const speed = item.speed ?? 1
  const playedTicks = (durationOf(assetId) - item.contentInTicks) / speed
  return {
    before: Math.max(0, item.contentInTicks / speed),
    after: Math.max(0, playedTicks - item.durationTicks),
  }
}

/** The frames to which an edge may move: at least a frame stays, and the content is not overrun. */
export function trimLimits(
  project: Composition,
  itemId: string,
  edge: ItemEdge,
  durationOf: MediaDurationLookup,
): TrimLimits {
  const { layer, root, item, startTicks } = findItemForEdit(project, itemId)
  const room = contentRoomOf(item, durationOf)
  const frameTicks = frameDurationTicks(project.timeline.fps)
  const endTicks = startTicks + itemDurationTicks(item)
  if (edge === 'end') {
    return {
      fromTicks: frameFrom(project, startTicks + frameTicks),
      toTicks: frameUntil(project, endTicks + room.after),
    }
  }
  const isOnMainRow = item === root && isMainLayer(project, layer)
  const before = isOnMainRow ? room.before : Math.min(room.before, item.startTicks)
  return {
    fromTicks: frameFrom(project, startTicks - before),
    toTicks: frameUntil(project, endTicks - frameTicks),
  }
}

/** Moves one edge of an item; on the main row everything after it follows. */
export function trimItem(
  project: Composition,
  itemId: string,
  edge: ItemEdge,
  atTicks: Tick,
  durationOf: MediaDurationLookup,
): EditResult {
  const located = findItemForEdit(project, itemId)
  const { layer, root, item, startTicks } = located
  // The first clip of the main row may be lengthened at its start, to a time before the project.
  expectWholeFrames(project, atTicks)
  const { fromTicks, toTicks } = trimLimits(project, itemId, edge, durationOf)
  if (atTicks < fromTicks || atTicks > toTicks) {
    throw new Error('Trim must keep a frame of the clip and stay within its content')
  }
  const offset = offsetOfEdge(project, item, edge, atTicks - startTicks)
  const keepsStart = item === root && isMainLayer(project, layer)
  const trimmed =
    edge === 'end'
      ? { ...item, durationTicks: offset }
      : trimStart(item, offset, keepsStart ? 0 : offset)
  return replaceWithShift(project, located, withFittingCaptions(trimmed, item))
}

/**
 * A video that starts between two frames still shows whole ones, counted from its own start. It keeps
 * those that lie inside the new edge.
 */
function offsetOfEdge(
  project: Composition,
  item: TimelineItem,
  edge: ItemEdge,
  offset: Tick,
): Tick {
  if (item.kind !== 'video') return offset
  return edge === 'end' ? frameUntil(project, offset) : frameFrom(project, offset)
}

function trimStart(item: TimelineItem, offset: Tick, startShift: Tick): TimelineItem {
  const speed = 'speed' in item ? (item.speed ?? 1) : 1
  return {
    ...item,
    startTicks: item.startTicks + startShift,
    durationTicks: itemDurationTicks(item) - offset,
    contentInTicks: item.contentInTicks + Math.round(offset * speed),
  }
}
