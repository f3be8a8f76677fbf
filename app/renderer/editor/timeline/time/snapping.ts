/*
 * Pulls pointed or dragged times onto nearby clip edges, whole seconds, the playhead or frames.
 * `clipEdgeTimes` supplies the sorted edges that the other functions search. The reach is set in
 * pixels and divided by the scale, so it covers less time the further the view is zoomed in.
 */
import {
  allLayers,
  type Composition,
  itemDurationTicks,
  ticksToSeconds,
} from '@kavrix/editor-document'

import { clamp } from './clamp.ts'
import { snapToFrame } from './frame-grid.ts'

const SNAP_DISTANCE_PX = 10
const WHOLE_SECOND_REACH = 0.1

/** Where clips begin and end, in seconds and in order. */
export function clipEdgeTimes(project: Composition, leftOutIds: Iterable<string> = []): number[] {
  const leftOut = new Set(leftOutIds)
  const edges = new Map<number, number>()
  for (const { clips } of allLayers(project)) {
    for (const clip of clips) {
      if (leftOut.has(clip.id)) continue
      for (const ticks of [clip.startTicks, clip.startTicks + itemDurationTicks(clip)]) {
        const seconds = ticksToSeconds(ticks)
        // Keyed by the microsecond, so that clips that touch give one edge, not two.
        edges.set(Math.round(seconds * 1e6), seconds)
      }
    }
  }
  return [...edges.values()].sort((one, other) => one - other)
}

function nearestEdge(time: number, edges: readonly number[], reach: number): number | undefined {
  let nearest: number | undefined
  for (const edge of edges) {
    // The edges must be in ascending order: past this point all the others are even further away.
    if (edge - time > reach) break
    const distance = Math.abs(edge - time)
    // The strict comparison keeps the earlier of two equally near edges.
    if (distance <= reach && (nearest === undefined || distance < Math.abs(nearest - time))) {
      nearest = edge
    }
  }
  return nearest
}

function snapToClipEdge(
  time: number,
  edges: readonly number[],
  pixelsPerSecond: number,
): { time: number; snappedX: number | null } {
  const edge = nearestEdge(time, edges, SNAP_DISTANCE_PX / pixelsPerSecond)
  if (edge === undefined) return { time, snappedX: null }
  return { time: edge, snappedX: edge * pixelsPerSecond }
}

export function snapGestureTime(
  time: number,
  edges: readonly number[],
  playhead: number,
  pixelsPerSecond: number,
): number | undefined {
  const wholeSecond = Math.round(time)
  // This reach is in seconds and so the same at every zoom: 4.93 becomes 5 even with the playhead
  // exactly on 4.93.
  if (Math.abs(time - wholeSecond) <= WHOLE_SECOND_REACH) return wholeSecond
  const reach = SNAP_DISTANCE_PX / pixelsPerSecond
  // A playhead within reach wins over an edge that is closer.
  return Math.abs(time - playhead) <= reach ? playhead : nearestEdge(time, edges, reach)
}

/** Where the playhead goes for a pointed time: onto a near edge, else onto a frame. */
export function seekTargetOf(
  time: number,
  edges: readonly number[],
  scale: { pixelsPerSecond: number; fps: number; duration: number },
): { time: number; snappedX: number | null } {
  const { time: snapped, snappedX } = snapToClipEdge(time, edges, scale.pixelsPerSecond)
  const target = snappedX === null ? snapToFrame(time, scale.fps) : snapped
  // An edge may lie beyond the duration, so the limit is applied after snapping; `snappedX` keeps
  // the position of the edge itself.
  return { time: clamp(target, 0, scale.duration), snappedX }
}
