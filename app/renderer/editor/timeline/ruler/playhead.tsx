import { type PointerEvent, useEffect, useRef } from 'react'

import { PlayheadMarkerIcon } from '../../parts/index.ts'
import { playheadSecondsOf, useTimeline } from '../state/index.ts'

/** Moves without rendering: during playback its place changes on every frame. */
export function Playhead({ onGrab }: { onGrab: (press: PointerEvent) => void }) {
  const { host, pixelsPerSecond, scroller } = useTimeline()
  const { editor } = host
  const column = useRef<HTMLDivElement>(null)

  useEffect(() => {
    const { style } = column.current!
    const scrolled = scroller.current!
    function place(): void {
      const x = Math.round(playheadSecondsOf(host) * pixelsPerSecond - scrolled.scrollLeft)
      style.visibility = x < 0 || x > scrolled.clientWidth ? 'hidden' : ''
      // The one property that moves the column's own layer without painting the timeline again.
      style.transform = `translateX(${x}px)`
    }
    place()
    const sizes = new ResizeObserver(place)
    sizes.observe(scrolled)
    scrolled.addEventListener('scroll', place, { passive: true })
    const unsubscribe = editor?.subscribe(place)
    return () => {
      sizes.disconnect()
      scrolled.removeEventListener('scroll', place)
      unsubscribe?.()
    }
  }, [host, editor, pixelsPerSecond, scroller])

  return (
    <div
      ref={column}
      data-playhead=""
      className="absolute inset-y-0 -left-3 flex w-6 flex-col items-center will-change-transform"
    >
      <div
        className="pointer-events-auto flex w-full cursor-grab justify-center"
        onPointerDown={(event) => event.button === 0 && onGrab(event)}
      >
        <PlayheadMarkerIcon />
      </div>
      <div className="-mt-px w-0.5 flex-1 rounded-b-full bg-on-background ring-[0.5px] ring-surface/50" />
    </div>
  )
}
