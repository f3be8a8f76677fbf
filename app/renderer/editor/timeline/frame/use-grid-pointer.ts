/*
 * Turns pointer events on the grid into hover times, seeking, playhead drags, marquee selection
 * and the clearing of a selection. The `grid` handlers sit on an element around those for `ruler`
 * and `rows`, and its capture handler sees a press first. That order matters: it sets
 * `keepsSelection` afresh, a marquee may then raise it, and the closing click reads it.
 */
import { type PointerEvent, type RefObject, useRef } from 'react'

import { emptySelection, hasSelection } from '../../host/index.ts'
import type { MarqueeHandle } from '../gestures/index.ts'
import { pointedTimeOf, useSeeking } from '../ruler/index.ts'
import { contentXOf, playheadSecondsOf, useTimeline } from '../state/index.ts'

const PLAYHEAD_REACH_PX = 5
/**
 * Anything interactive laid over the rows must match this list, or pressing it also starts a
 * marquee and clicking it clears the selection.
 */
const OWN_GESTURES =
  '[data-clip-id], [data-transition-boundary], [data-playhead], [data-caption-segment], [data-testid="timeline-minimap"], button'

const hasOwnGesture = ({ target }: PointerEvent) =>
  target instanceof Element && target.closest(OWN_GESTURES) !== null

/** What the pointer does on the ruler and wherever the rows are empty. */
export function useGridPointer(hoverRef: RefObject<number | null>) {
  const timeline = useTimeline()
  const { host, store, scroller, pixelsPerSecond } = timeline
  const { seekTo, pauseThere, dragPlayhead } = useSeeking()
  const marquee = useRef<MarqueeHandle>(null)
  // Judged by the press: the click that ends a drag lands on whatever holds both of its ends.
  const keepsSelection = useRef(false)

  function setHover(time: number | null): void {
    hoverRef.current = time
    store.setHoverSeekTime(time)
  }
  const isOverHeaders = ({ clientX }: PointerEvent) =>
    clientX < scroller.current!.getBoundingClientRect().left
  const isOnPlayhead = (event: PointerEvent) => {
    // At 10 s and 50 pixels per second the playhead is at 500, so it can be grabbed from 495 to
    // 505, except where a clip or a button lies there.
    const x = contentXOf(scroller.current!, event.clientX)
    const isNear = Math.abs(x - playheadSecondsOf(host) * pixelsPerSecond) <= PLAYHEAD_REACH_PX
    return isNear && !hasOwnGesture(event)
  }

  const grid = {
    onPointerDownCapture(event: PointerEvent) {
      keepsSelection.current = hasOwnGesture(event)
      setHover(null)
    },
    onClick() {
      if (!keepsSelection.current && hasSelection(host)) host.select(emptySelection)
    },
    onPointerMove(event: PointerEvent) {
      const isIdle = event.buttons === 0 && !isOverHeaders(event)
      setHover(isIdle ? pointedTimeOf(timeline, event).time : null)
    },
    onPointerLeave: () => setHover(null),
  }
  const ruler = {
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0) return
      // The playhead jumps to the pointer first, so the drag starts from there.
      seekTo(event)
      dragPlayhead(event)
    },
    onClick: pauseThere,
  }
  const rows = {
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0 || hasOwnGesture(event)) return
      // A marquee reports its selection on release, before the click, which would otherwise clear
      // it at once.
      if (isOnPlayhead(event)) dragPlayhead(event)
      else marquee.current?.start(event, () => (keepsSelection.current = true))
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      event.currentTarget.style.cursor = isOnPlayhead(event) ? 'grab' : ''
    },
  }
  return { grid, ruler, rows, marquee, dragPlayhead }
}
