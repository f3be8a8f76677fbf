/*
 * Draws the thin marks laid over the rows: the hover line, the snap line and the bar for a new
 * row. Each reads its own piece of store state, renders nothing without it and lets the pointer
 * through.
 */
import { PlusIcon } from 'lucide-react'

import { useTimeline, useTimelineState } from '../state/index.ts'

export function HoverSeekLine() {
  // This time is in seconds and needs the scale: 2.5 s at 40 pixels per second lies at 100. The
  // snap position below is already in pixels.
  const { pixelsPerSecond } = useTimeline()
  const time = useTimelineState((state) => state.hoverSeekTime)
  if (time === null) return null
  return (
    <div
      className="pointer-events-none absolute inset-y-0 z-5 w-px bg-outline-high/70"
      style={{ left: Math.round(time * pixelsPerSecond) }}
    />
  )
}

export function SnapGuideline() {
  const x = useTimelineState((state) => state.snapGuidelineX)
  if (x === null) return null
  return (
    <div
      data-snap-guideline=""
      className="pointer-events-none absolute inset-y-0 z-20 w-px bg-alert"
      style={{ left: Math.round(x) }}
    />
  )
}

/** Shows, in the gap above or below a row, where a dragged clip would open a new one. */
export function TrackDivider({ index, side }: { index: number; side: 'above' | 'below' }) {
  // Gaps are numbered from the top: 0 is above the first row, and n + 1 is below row n.
  const isShown = useTimelineState(({ dragPreview }) => dragPreview?.divider === index)
  if (!isShown) return null
  return (
    <div
      data-index={index}
      className="pointer-events-none absolute inset-x-0 z-10 flex h-1 items-center rounded-full bg-main"
      style={side === 'above' ? { top: -5 } : { bottom: -5 }}
    >
      <PlusIcon className="sticky left-0 size-3.5 rounded-full bg-main stroke-3 p-0.5 text-on-main" />
    </div>
  )
}
