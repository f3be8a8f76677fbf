import {
  itemDurationTicks,
  secondsToTicks,
  type Tick,
  type TimelineItem,
} from '@kavrix/editor-document'

import { useTimeline, useTimelineState } from './timeline-context.ts'

export type Viewport = { scrollLeft: number; width: number }

/** Pixels from an item's left edge. */
export type VisibleRange = { minLeft: number; maxLeft: number }

export type TickSpan = { fromTicks: Tick; toTicks: Tick }

/** Room after the last clip. */
export const END_MARGIN_PX = 16

/** In widths of the view, on each side. */
export const MOUNT_OVERSCAN = 0.5

export function useViewport(): Viewport {
  const { pixelsPerSecond } = useTimeline()
  const measured = useTimelineState((state) => state.viewportScrollLeft)
  const width = useTimelineState((state) => state.viewportWidth)
  const scale = pixelsPerSecond / useTimelineState((state) => state.viewportPixelsPerSecond)
  if (scale === 1) return { scrollLeft: measured, width }
  // A new zoom renders before the scroller follows it; the same clips must stay mounted meanwhile.
  return { scrollLeft: Math.max(0, (measured + width / 2) * scale - width / 2), width }
}

export function timelineVisibleRange(
  { scrollLeft, width }: Viewport,
  itemStartSeconds: number,
  pixelsPerSecond: number,
  overscan: number,
): VisibleRange | null {
  if (width <= 0 || pixelsPerSecond <= 0) return null
  const left = scrollLeft - itemStartSeconds * pixelsPerSecond
  return { minLeft: left - width * overscan, maxLeft: left + width + width * overscan }
}

/** The time near the view; nothing outside it is mounted. */
export function useMountedSpan(): TickSpan {
  const { pixelsPerSecond } = useTimeline()
  const range = timelineVisibleRange(useViewport(), 0, pixelsPerSecond, MOUNT_OVERSCAN)
  if (!range) return { fromTicks: 0, toTicks: 0 }
  return {
    fromTicks: secondsToTicks(range.minLeft / pixelsPerSecond),
    toTicks: secondsToTicks(range.maxLeft / pixelsPerSecond),
  }
}

export function overlapsSpan(item: TimelineItem, { fromTicks, toTicks }: TickSpan): boolean {
  return item.startTicks < toTicks && item.startTicks + itemDurationTicks(item) > fromTicks
}
