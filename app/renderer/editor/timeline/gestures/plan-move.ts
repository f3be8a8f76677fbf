/*
 * Works out where dragged clips would land, without touching the host or the screen.
 * `moveGroundOf` gathers the facts of one project, `movedStartOf` turns travel into a start on a
 * frame, and `planClipMove` combines that start with the row under the pointer. The plan then
 * feeds `movePreviewOf` during the drag and `planTimelineMove` on release, so both run the same
 * edit. Row effects have a second way to land, on a clip found by `effectDropTarget`.
 */
import {
  allLayers,
  type Composition,
  type EditResult,
  findClipOnLayers,
  frameDurationTicks,
  isVisualClip,
  itemDurationTicks,
  type ItemPlacement,
  type Layer,
  layerRole,
  moveItemToRow,
  secondsToTicks,
  shiftItems,
  type Tick,
  ticksToSeconds,
  type TimelineItem,
} from '@kavrix/editor-document'

import {
  type DisplayedRow,
  dropRowPlacement,
  insertionTimeInRow,
  type RowHit,
  timelineRows,
} from '../rows/index.ts'
import type { TimelineDragPreview } from '../state/index.ts'
import { clipEdgeTimes, nearestFrameTicks, snapGestureTime } from '../time/index.ts'

/**
 * A single clip gets a row and a start of its own; several clips keep their rows and share one
 * time difference.
 */
export type MovePlan =
  | { kind: 'one'; target: ItemPlacement; startTicks: Tick }
  | { kind: 'shift'; deltaTicks: Tick }

/** What a move needs of the project; it is gathered once, not on every step. */
export type MoveGround = {
  project: Composition
  rows: DisplayedRow[]
  layer: Layer
  item: TimelineItem
  ids: readonly string[]
  edges: number[]
  /** Of the clips that a shift moves; infinite when it moves none. */
  earliestTicks: Tick
}

export type Snapping = { playhead: number; pixelsPerSecond: number }

export function moveGroundOf(
  project: Composition,
  clipId: string,
  ids: readonly string[],
): MoveGround | undefined {
  const found = findClipOnLayers(project, clipId)
  if (!found) return undefined
  const moving = new Set(ids)
  // Clips of the main row stay where they are, so the others may pass them.
  const earliestTicks = allLayers(project)
    .filter((layer) => layerRole(project, layer) !== 'main')
    .flatMap(({ clips }) => clips.filter(({ id }) => moving.has(id)))
    .reduce((earliest, { startTicks }) => Math.min(earliest, startTicks), Infinity)
  const edges = clipEdgeTimes(project, ids)
  return { ...found, project, rows: timelineRows(project), ids, edges, earliestTicks }
}

/** The frame on which the grabbed clip would start; its start snaps first, then its end. */
export function movedStartOf(
  { project, item, edges }: MoveGround,
  travelSeconds: number,
  snapping?: Snapping,
): Tick {
  // Example: a clip of 3 s would start at 4.9 s and there is an edge at 8 s. If the start finds
  // nothing to snap to, the end at 7.9 s may snap to 8, which puts the start at 5. With no snap at
  // all, the length is added and taken off again.
  const start = ticksToSeconds(item.startTicks) + travelSeconds
  const { fps } = project.timeline
  if (!snapping) return nearestFrameTicks(start, fps)
  const snap = (time: number) =>
    snapGestureTime(time, edges, snapping.playhead, snapping.pixelsPerSecond)
  const length = ticksToSeconds(itemDurationTicks(item))
  return nearestFrameTicks(snap(start) ?? (snap(start + length) ?? start + length) - length, fps)
}

export function planClipMove(ground: MoveGround, startTicks: Tick, hit: RowHit): MovePlan {
  const { project, rows, layer, item } = ground
  if (ground.ids.length > 1) {
    // The earliest moving clip may not pass zero: if it starts at tick 100, a wanted shift of -250
    // becomes -100. An infinite `earliestTicks` sets no bound here, and `leavesInPlace` then
    // reports that nothing moves.
    const deltaTicks = Math.max(startTicks - item.startTicks, -ground.earliestTicks)
    return { kind: 'shift', deltaTicks }
  }
  const target = dropRowPlacement(project, rows, item, layer.id, hit)
  // A new row has no neighbours to avoid, so its start is used as it is.
  const row = target.kind === 'layer' && rows.find((each) => each.layer.id === target.layerId)
  if (!row) return { kind: 'one', target, startTicks }
  // A neighbour may end between two frames, where no edit can place a clip.
  const insertion = insertionTimeInRow(project, row.layer, item.id, startTicks)
  const frame = frameDurationTicks(project.timeline.fps)
  // With frames of 100 ticks and an insertion at 250, the main row gets 200 and other rows get
  // 300. Rounding up keeps the clip clear of a neighbour that ends at 250.
  const onGrid = row.role === 'main' ? Math.floor : Math.ceil
  return { kind: 'one', target, startTicks: onGrid(insertion / frame) * frame }
}

export function leavesInPlace({ layer, item, earliestTicks }: MoveGround, plan: MovePlan): boolean {
  if (plan.kind === 'shift') return plan.deltaTicks === 0 || earliestTicks === Infinity
  const isOwnRow = plan.target.kind === 'layer' && plan.target.layerId === layer.id
  // Both must match: the same start on another row is still a move, and so is any new row.
  return isOwnRow && plan.startTicks === item.startTicks
}

export function planTimelineMove(
  project: Composition,
  clipId: string,
  ids: readonly string[],
  plan: MovePlan,
): EditResult {
  return plan.kind === 'one'
    ? moveItemToRow(project, clipId, plan.target, plan.startTicks)
    : shiftItems(project, ids, plan.deltaTicks)
}

/** Absent when the document refuses the move. */
export function movePreviewOf(ground: MoveGround, plan: MovePlan): TimelineDragPreview | undefined {
  const { item, ids, rows } = ground
  let project: Composition
  // The edit throws when it refuses a move. Catching that here keeps the drag going without a
  // preview, and `onRelease` of the move gesture then commits nothing.
  try {
    project = planTimelineMove(ground.project, item.id, ids, plan).project
  } catch {
    return undefined
  }
  if (plan.kind === 'shift') return { project }
  const { target } = plan
  if (target.kind === 'newLayer') {
    // Dividers count the gaps from the top, so the gap below row 2 is divider 3.
    const index = rows.findIndex(({ layer }) => layer.id === target.next)
    return { project, divider: target.side === 'above' ? index : index + 1 }
  }
  // Read back from the edited project, so the ghost stands where the edit put the clip even if
  // that differs from the plan.
  const { startTicks } = findClipOnLayers(project, item.id)!.item
  const durationTicks = itemDurationTicks(item)
  return { project, ghost: { layerId: target.layerId, startTicks, durationTicks } }
}

/** The clip that would take a row effect which is let go at a place. */
export function effectDropTarget(
  rows: readonly DisplayedRow[],
  hit: RowHit,
  seconds: number,
): string | undefined {
  const row = hit.kind === 'row' ? rows[hit.index] : undefined
  if (!row || row.role === 'effects' || row.layer.locked) return undefined
  const ticks = secondsToTicks(seconds)
  // The end is exclusive: where one clip ends at 2 s and the next starts there, 2 s belongs to the
  // next.
  const clip = row.layer.clips.find(
    (each) => each.startTicks <= ticks && ticks < each.startTicks + itemDurationTicks(each),
  )
  return clip && isVisualClip(clip) ? clip.id : undefined
}
