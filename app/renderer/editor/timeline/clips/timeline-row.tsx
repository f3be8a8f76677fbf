/*
 * Lays out one layer of the timeline: its clips near the view, the dashed ghost of a drag and the
 * transition boundaries. TimelineRow reads the held clip and the drag preview from the shared
 * state and finds its own layer in the preview. mountedClipsOf then takes positions from the
 * previewed layer and items from the document's layer. Boundaries are drawn from the document's
 * layer alone, and so only while nothing in the row is changing.
 */
import {
  allLayers,
  isVisualClip,
  type Layer,
  type LayerRole,
  type Tick,
  ticksToSeconds,
  type TimelineItem,
  transitionHandleLimits,
} from '@kavrix/editor-document'
import { type ReactNode, useEffect, useRef } from 'react'

import { cn } from '../../../design-system/index.ts'
import {
  overlapsSpan,
  type TickSpan,
  useMountedSpan,
  useTimeline,
  useTimelineState,
} from '../state/index.ts'
import { TransitionBoundary } from '../transitions/index.ts'
import { TimelineClip } from './timeline-clip.tsx'

/**
 * Keyed by the layer object, so an entry can go when its layer does. This relies on an edit making
 * a new layer: a clip added to the same object would not be found.
 */
const itemsByRow = new WeakMap<Layer, Map<string, TimelineItem>>()

function itemsOf(layer: Layer): Map<string, TimelineItem> {
  const items = itemsByRow.get(layer) ?? new Map(layer.clips.map((item) => [item.id, item]))
  itemsByRow.set(layer, items)
  return items
}

/**
 * With a previous clip that ends at tick 100 and a transition reaching 10 ticks past the cut, an
 * item starting at 100 has 10 ticks covered, one starting at 105 has 5, and one starting at 120
 * has none.
 */
function coveredTicksOf(item: TimelineItem, previous: TimelineItem | undefined): Tick {
  if (!previous || !isVisualClip(previous) || !previous.transitionOut) return 0
  const cutTicks = previous.startTicks + previous.durationTicks
  return Math.max(0, cutTicks + previous.transitionOut.afterTicks - item.startTicks)
}

/** The row's clips near the view, each at its previewed start, and always the one in the hand. */
function mountedClipsOf(layer: Layer, previewed: Layer, span: TickSpan, heldId?: string) {
  const mounted: { item: TimelineItem; startTicks: Tick; coveredTicks: Tick }[] = []
  for (const [index, placed] of previewed.clips.entries()) {
    // The held clip is skipped here and added once after the loop, from the document. It thus
    // stays mounted when its place scrolls out of view, and the element under the pointer is not
    // lost in the middle of a gesture.
    if (placed.id === heldId || !overlapsSpan(placed, span)) continue
    // Handing on the document's item lets the memoised clip skip a redraw when the preview has not
    // moved it. A clip that exists only in the preview is left out.
    const item = previewed === layer ? placed : itemsOf(layer).get(placed.id)
    // The neighbour is taken from the full list, so a transition counts even when the clip before
    // it is not mounted.
    const coveredTicks = coveredTicksOf(placed, previewed.clips[index - 1])
    if (item) mounted.push({ item, startTicks: placed.startTicks, coveredTicks })
  }
  const held = heldId === undefined ? undefined : itemsOf(layer).get(heldId)
  if (held) mounted.push({ item: held, startTicks: held.startTicks, coveredTicks: 0 })
  // In the document's order: a clip that changed its place among its siblings would lose its click.
  return mounted.sort((one, other) => one.item.startTicks - other.item.startTicks)
}

function Boundaries({ layer: { clips }, span }: { layer: Layer; span: TickSpan }) {
  const boundaries: ReactNode[] = []
  for (const [index, clip] of clips.entries()) {
    if (!isVisualClip(clip) || !overlapsSpan(clip, span)) continue
    if (!transitionHandleLimits(clip, clips[index + 1], clips[index - 1])) continue
    boundaries.push(<TransitionBoundary key={clip.id} clip={clip} />)
  }
  return boundaries
}

function Ghost({ layerId }: { layerId: string }) {
  const { pixelsPerSecond } = useTimeline()
  const ghost = useTimelineState(({ dragPreview }) =>
    dragPreview?.ghost?.layerId === layerId ? dragPreview.ghost : undefined,
  )
  if (!ghost) return null
  return (
    <div
      data-ghost=""
      className="pointer-events-none absolute inset-y-0 rounded-medium border border-dashed border-main bg-main/12"
      style={{
        left: ticksToSeconds(ghost.startTicks) * pixelsPerSecond,
        width: ticksToSeconds(ghost.durationTicks) * pixelsPerSecond,
      }}
    />
  )
}

/**
 * A row that mounts more than this long after the reveal began shows its clips at once.
 */
const REVEAL_MS = 4000

/** Fades in the clips that are there when the engine opens, not those that scroll in later. */
function useReveal() {
  const row = useRef<HTMLDivElement>(null)
  const startedAt = useTimelineState((state) => state.revealStartedAt)
  useEffect(() => {
    if (startedAt === null || Date.now() - startedAt > REVEAL_MS) return
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return
    row.current!.querySelectorAll('[data-clip-id]').forEach((clip, index) => {
      // The clips follow each other by 110 ms: the sixth waits 550 ms, and from the fifteenth on
      // all wait 1500 ms.
      const delay = Math.min(index * 110, 1500)
      // The single keyframe fades from nothing to whatever opacity the clip has by itself. The
      // backwards fill keeps the clip hidden during its delay, where it would otherwise show and
      // then vanish.
      clip.animate([{ opacity: 0, offset: 0 }], { delay, duration: 300, fill: 'backwards' })
    })
  }, [startedAt])
  return row
}

export function TimelineRow(props: { layer: Layer; rowRole: LayerRole; underlay?: ReactNode }) {
  const { layer, rowRole } = props
  const row = useReveal()
  const span = useMountedSpan()
  // Only the row that owns the held clip gets an id, and the id stays the same while the pointer
  // moves.
  const heldId = useTimelineState(({ heldClip }) =>
    heldClip && itemsOf(layer).has(heldClip.clipId) ? heldClip.clipId : undefined,
  )
  const previewed = useTimelineState(
    ({ dragPreview }) =>
      dragPreview && allLayers(dragPreview.project).find(({ id }) => id === layer.id),
  )
  const isMainLayer = rowRole === 'main'
  const { locked = false, muted = false } = layer
  // Layers are compared by identity, so a preview that carries this layer over as the same object
  // does not count as a change.
  const isChanging = heldId !== undefined || (previewed && previewed !== layer)
  // During a change the boundaries would stand at the old cuts, away from the clips as previewed.
  const hasCuts = (isMainLayer || rowRole === 'content') && !isChanging
  return (
    <div
      ref={row}
      data-layer-id={layer.id}
      className={cn('relative h-full rounded-medium', isMainLayer ? 'bg-wash/6' : 'bg-wash/3')}
    >
      {props.underlay}
      <Ghost layerId={layer.id} />
      {mountedClipsOf(layer, previewed ?? layer, span, heldId).map((clip) => (
        <TimelineClip key={clip.item.id} {...clip} {...{ isMainLayer, locked, muted }} />
      ))}
      {hasCuts && <Boundaries layer={layer} span={span} />}
    </div>
  )
}
