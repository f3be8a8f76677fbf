/*
 * Draws a small map of the whole timeline with a box over the visible part, and scrolls the
 * timeline when the box is dragged or the bar is pressed. Both kinds of press end in `dragBox`,
 * which scrolls through `scrollTo` and keeps the result in `draggedScroll`. While that is set it
 * overrides the stored viewport, so the box follows the pointer without waiting for the store.
 */
import { type PointerEvent, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { END_MARGIN_PX, usePointerGesture, useTimeline, useViewport } from '../state/index.ts'
import { clamp, formatTimeRange } from '../time/index.ts'
import { MINIMAP_HEIGHT_PX, MinimapFilmstrip } from './minimap-filmstrip.tsx'

const NARROWEST_BOX_PX = 36

function useMeasuredWidth() {
  const ref = useRef<HTMLDivElement>(null)
  // Stays 0 until the observer first reports, so the first render has a bar without thumbnails.
  const [width, setWidth] = useState(0)
  useEffect(() => {
    const sizes = new ResizeObserver(([entry]) => setWidth(entry!.contentRect.width))
    sizes.observe(ref.current!)
    return () => sizes.disconnect()
  }, [])
  return [ref, width] as const
}

export function TimelineMinimap({ contentDuration }: { contentDuration: number }) {
  const { t } = useTranslation('native-editor')
  const { store, scroller, pixelsPerSecond } = useTimeline()
  const viewport = useViewport()
  const startGesture = usePointerGesture()
  const [bar, barWidth] = useMeasuredWidth()
  const [draggedScroll, setDraggedScroll] = useState<number>()

  const scrollWidth = contentDuration * pixelsPerSecond + END_MARGIN_PX
  const largestScroll = Math.max(0, scrollWidth - viewport.width)
  // A view of 1000 px in 20000 px on a bar of 500 px would give a box of 25 px; it is widened to
  // 36 so that it can still be grabbed.
  const boxWidth = clamp((viewport.width / scrollWidth) * barWidth, NARROWEST_BOX_PX, barWidth)
  // Scroll is mapped to the room the box leaves, not to the whole bar, so even a widened box ends
  // flush. With the numbers above the track is 464, and half of the largest scroll puts the box at
  // 232.
  const track = barWidth - boxWidth
  const scroll = draggedScroll ?? viewport.scrollLeft
  const boxLeft = largestScroll > 0 ? clamp(scroll / largestScroll, 0, 1) * track : 0

  function scrollTo(wanted: number): number {
    const scrollLeft = clamp(wanted, 0, largestScroll)
    store.setPlayheadFollowSuspended(true)
    scroller.current!.scrollTo({ left: scrollLeft })
    // Callers keep the limited value, so the box cannot run past what the scroller was asked for.
    return scrollLeft
  }

  function dragBox(press: PointerEvent, fromScroll: number): void {
    if (press.button !== 0) return
    // The box lies inside the bar; without this, a press on it would also reach `centreOn` and
    // make the view jump.
    press.stopPropagation()
    const fromX = press.clientX
    scrollTo(fromScroll)
    startGesture(press, {
      cursor: 'grabbing',
      onMove({ clientX }) {
        if (track <= 0) return
        // The inverse of `boxLeft`: crossing the full track covers the largest scroll.
        setDraggedScroll(scrollTo(fromScroll + ((clientX - fromX) / track) * largestScroll))
      },
      onEnd() {
        const scrolled = scroller.current
        // The store must catch up before `draggedScroll` is cleared, else the box could fall back
        // to an older position.
        if (scrolled) store.setViewport(scrolled.scrollLeft, scrolled.clientWidth, pixelsPerSecond)
        setDraggedScroll(undefined)
      },
    })
  }

  function centreOn(press: PointerEvent): void {
    const share = (press.clientX - press.currentTarget.getBoundingClientRect().left) / barWidth
    // Half a view is taken off to put the pressed time in the middle; the same press can then go
    // on as a drag.
    dragBox(press, clamp(share * scrollWidth - viewport.width / 2, 0, largestScroll))
  }

  return (
    <div data-testid="timeline-minimap" className="flex flex-col gap-1 pt-2 pr-4">
      <div className="flex justify-between text-small text-on-surface-muted">
        <span className="font-medium">{t('controls.full_video')}</span>
        <span className="tabular-nums">
          {formatTimeRange(
            scroll / pixelsPerSecond,
            Math.min(contentDuration, (scroll + viewport.width) / pixelsPerSecond),
          )}
        </span>
      </div>
      <div
        ref={bar}
        // A layer of its own: else the box leaves traces in a side panel that opens over its old place.
        className="relative cursor-pointer overflow-clip rounded-medium bg-clip-picture will-change-transform"
        style={{ height: MINIMAP_HEIGHT_PX }}
        onPointerDown={centreOn}
      >
        <MinimapFilmstrip barWidth={barWidth} contentDuration={contentDuration} />
        <div className="pointer-events-none absolute inset-0 bg-surface/25" />
        <div
          data-minimap-box=""
          className={cn(
            'absolute inset-y-0 cursor-grab rounded-medium border-2 border-main outline-[100vw] outline-surface/65',
            draggedScroll === undefined && 'transition-[left,width] duration-150 ease-linear',
          )}
          style={{ left: boxLeft, width: boxWidth }}
          onPointerDown={(press) => dragBox(press, scroller.current!.scrollLeft)}
        />
      </div>
    </div>
  )
}
