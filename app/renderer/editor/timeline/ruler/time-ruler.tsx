import { useEffect, useRef } from 'react'

import { useTimeline } from '../state/index.ts'
import { formatTimelineTime, pixelsPerSecondAt, rulerIntervals } from '../time/index.ts'

type RulerView = { scrollLeft: number; zoom: number; fps: number; duration: number }

const LABEL_BASELINE_PX = 27
/** Keeps the first label clear of a playhead at the start. */
const FIRST_LABEL_PX = 5

const isMultiple = (time: number, step: number) =>
  Math.abs(time / step - Math.round(time / step)) < 1e-6

function drawRuler(
  canvas: HTMLCanvasElement,
  { scrollLeft, zoom, fps, duration }: RulerView,
): void {
  const { clientWidth: width, clientHeight: height } = canvas
  canvas.width = width * devicePixelRatio
  canvas.height = height * devicePixelRatio
  const context = canvas.getContext('2d')
  if (!context) return
  context.scale(devicePixelRatio, devicePixelRatio)
  const { borderTopColor, color, fontFamily } = getComputedStyle(canvas)
  const pixelsPerSecond = pixelsPerSecondAt(zoom)
  const { major, minor } = rulerIntervals(zoom, fps)
  function eachTick(step: number, draw: (time: number, x: number) => void): void {
    const last = Math.ceil((scrollLeft + width) / pixelsPerSecond / step)
    for (let index = Math.floor(scrollLeft / pixelsPerSecond / step); index <= last; index++) {
      draw(index * step, Math.round(index * step * pixelsPerSecond - scrollLeft))
    }
  }

  context.fillStyle = borderTopColor
  eachTick(major, (_, x) => context.fillRect(x, 0, 1, 12))
  eachTick(minor, (time, x) => {
    if (!isMultiple(time, major)) context.fillRect(x, 0, 1, isMultiple(time, major / 2) ? 8 : 4)
  })
  context.fillStyle = color
  context.font = `500 11px ${fontFamily}`
  eachTick(major, (time, x) => {
    if (x > width) return
    const isFirst = time === 0
    context.textAlign = isFirst ? 'left' : x >= width - 15 ? 'right' : 'center'
    const label = formatTimelineTime(time, duration, major, fps)
    context.fillText(label, isFirst ? x + FIRST_LABEL_PX : x, LABEL_BASELINE_PX)
  })
}

export function TimeRuler() {
  const { host, zoom, duration, scroller } = useTimeline()
  const { fps } = host.project.timeline
  const canvasRef = useRef<HTMLCanvasElement>(null)
  useEffect(() => {
    const canvas = canvasRef.current!
    const scrolled = scroller.current!
    const draw = () => drawRuler(canvas, { scrollLeft: scrolled.scrollLeft, zoom, fps, duration })
    // It also reports once at the start, after the scroller has followed a new zoom.
    const sizes = new ResizeObserver(draw)
    const themes = new MutationObserver(draw)
    sizes.observe(canvas)
    themes.observe(document.documentElement, { attributeFilter: ['data-theme'] })
    scrolled.addEventListener('scroll', draw, { passive: true })
    return () => {
      sizes.disconnect()
      themes.disconnect()
      scrolled.removeEventListener('scroll', draw)
    }
  }, [scroller, zoom, fps, duration])
  return (
    <canvas
      ref={canvasRef}
      className="block h-8 w-full border-outline-high/50 text-on-surface-muted"
    />
  )
}
