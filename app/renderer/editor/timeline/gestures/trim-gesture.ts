/*
 * Drags one edge of a clip and trims the clip on release. Each pointer move passes the travel
 * since the press to `planTrim`, which limits it, snaps it, rounds it to a frame and tries the
 * trim on the current project. The resulting `TrimStep` drives the held clip and the guideline,
 * and its `atTicks` is what `onRelease` applies. A step without `atTicks` commits nothing.
 */
import {
  type Composition,
  findClipOnLayers,
  itemDurationTicks,
  type ItemEdge,
  type MediaDurationLookup,
  type Tick,
  ticksToSeconds,
  type TimelineItem,
  trimItem,
  trimLimits,
} from '@kavrix/editor-document'
import type { RefObject } from 'react'

import { isInProject } from '../../host/index.ts'
import { mediaDurationLookup } from '../../media-resolution/index.ts'
import {
  contentXOf,
  playheadSecondsOf,
  type PointerGesture,
  type PointerPlace,
  type TimelineContext,
} from '../state/index.ts'
import { clamp, clipEdgeTimes, nearestFrameTicks, snapGestureTime } from '../time/index.ts'
import type { Snapping } from './plan-move.ts'

type Trim = { clipId: string; edge: ItemEdge; durationOf: MediaDurationLookup }

/** Without `atTicks` the edge stays; `guide` is the time of what it snapped to. */
type TrimStep = { atTicks?: Tick; trimmed?: TimelineItem; guide?: number }

function planTrim(
  project: Composition,
  { clipId, edge, durationOf }: Trim,
  travelSeconds: number,
  snapping?: Snapping & { edges: readonly number[] },
): TrimStep {
  const { fromTicks, toTicks } = trimLimits(project, clipId, edge, durationOf)
  const [earliest, latest] = [ticksToSeconds(fromTicks), ticksToSeconds(toTicks)]
  const { item } = findClipOnLayers(project, clipId)!
  // Travel is measured from where the edge stands in the project, not from the exact pixel that
  // was pressed.
  const edgeTicks = item.startTicks + (edge === 'end' ? itemDurationTicks(item) : 0)
  const pointed = clamp(ticksToSeconds(edgeTicks) + travelSeconds, earliest, latest)
  const found =
    snapping &&
    snapGestureTime(pointed, snapping.edges, snapping.playhead, snapping.pixelsPerSecond)
  // A snap beyond the limits is dropped, not clamped: with a latest time of 5 s, an edge at 5.1 s
  // is ignored and the pointed time is used.
  const snap = found !== undefined && found >= earliest && found <= latest ? found : undefined
  // A snapped time that is neither the playhead nor a clip edge still moves the trim but shows no
  // guideline.
  const isMark =
    snap !== undefined && (snap === snapping?.playhead || snapping?.edges.includes(snap))
  const guide = isMark ? snap : undefined
  const frame = nearestFrameTicks(snap ?? pointed, project.timeline.fps)
  // Rounding can step over a limit: with frames of 100 ticks and a limit at 1060, the nearest
  // frame is 1100, so the result is brought back to 1060.
  const atTicks = clamp(frame, fromTicks, toTicks)
  // No edit is tried for an unmoved edge, yet the guide stays visible.
  if (atTicks === edgeTicks) return { guide }
  const result = trimItem(project, clipId, edge, atTicks, durationOf)
  return { atTicks, guide, trimmed: findClipOnLayers(result.project, clipId)?.item }
}

export function createTrimGesture(
  timeline: RefObject<TimelineContext>,
  press: PointerPlace,
  clipId: string,
  edge: ItemEdge,
): PointerGesture {
  const { host, store, scroller } = timeline.current
  const secondsAt = ({ clientX }: PointerPlace) =>
    contentXOf(scroller.current!, clientX) / timeline.current.pixelsPerSecond
  const fromSeconds = secondsAt(press)
  const edges = clipEdgeTimes(host.project, [clipId])
  // Without an editor there are no media durations to limit the trim, so moves and release do
  // nothing.
  const durationOf = host.editor && mediaDurationLookup(host.editor.getMedia())
  let step: TrimStep = {}
  store.setDragging([clipId])
  store.setHeldClip({ kind: 'trim', clipId })

  return {
    cursor: 'ew-resize',
    onMove(pointer) {
      if (!durationOf) return
      const { pixelsPerSecond } = timeline.current
      const isFree = pointer.altKey || pointer.metaKey
      const snapping = { edges, playhead: playheadSecondsOf(host), pixelsPerSecond }
      const travel = secondsAt(pointer) - fromSeconds
      try {
        step = planTrim(
          host.project,
          { clipId, edge, durationOf },
          travel,
          isFree ? undefined : snapping,
        )
      } catch {
        // Forget the last good step, or a release would apply a trim that the pointer has already
        // left.
        step = {}
      }
      store.setHeldClip({ kind: 'trim', clipId, trimmed: step.trimmed })
      // The guideline is placed in content pixels: 2 s at 50 pixels per second gives 100.
      store.setSnapGuideline(step.guide === undefined ? null : step.guide * pixelsPerSecond)
    },
    onEnd: store.endDrag,
    onRelease() {
      const { atTicks } = step
      if (atTicks === undefined || !durationOf || !isInProject(host, [clipId])) return
      host.run(() => host.apply((project) => trimItem(project, clipId, edge, atTicks, durationOf)))
    },
  }
}
