/*
 * Paints a window of a waveform as vertical bars on a canvas. Bars are laid out over the total
 * width and then shifted by the window's left edge, so scrolling does not regroup the levels.
 * Opacity is left to CSS and causes no redraw.
 */
import { useLayoutEffect, useRef } from 'react'

import { clamp } from '../time/index.ts'

const BAR_PITCH_PX = 3
const BAR_SHARE = 0.65
const HEADROOM = 0.95
const LARGEST_CANVAS_PX = 32_767

export type WaveformCanvasProps = {
  /** Levels from 0 to 1, spread over the total width. */
  values: readonly number[]
  totalWidth: number
  /** The part of the total width that is drawn. */
  windowLeft: number
  windowWidth: number
  height: number
  opacity: number
}

function drawBars(
  context: CanvasRenderingContext2D,
  { values, totalWidth, windowLeft, windowWidth, height }: Omit<WaveformCanvasProps, 'opacity'>,
): void {
  // Silence, or an empty list, is drawn as a line one pixel high.
  if (values.every((value) => value === 0)) {
    context.fillRect(0, Math.floor(height / 2), windowWidth, 1)
    return
  }
  const totalBars = Math.max(2, Math.ceil(totalWidth / BAR_PITCH_PX))
  const spacing = totalWidth / totalBars
  const lastBar = Math.min(totalBars - 1, Math.ceil((windowLeft + windowWidth) / spacing))
  const barWidth = Math.max(1, Math.round(spacing * BAR_SHARE))
  for (let bar = Math.floor(windowLeft / spacing); bar <= lastBar; bar++) {
    const from = Math.floor((bar * values.length) / totalBars)
    // Each bar shows the highest of its levels. Ten values over 4 bars give bar 0 the indices 0 to
    // 2 and bar 1 the indices 2 to 4; with fewer values than bars, each bar still reads one.
    const to = clamp(Math.ceil(((bar + 1) * values.length) / totalBars), from + 1, values.length)
    let level = 0
    for (let index = from; index < to; index++) level = Math.max(level, values[index]!)
    const barHeight = Math.max(1, level * HEADROOM * height)
    const x = Math.round(bar * spacing - windowLeft)
    context.fillRect(x, (height - barHeight) / 2, barWidth, barHeight)
  }
}

export function WaveformCanvas({ opacity, ...bars }: WaveformCanvasProps) {
  const { values, totalWidth, windowLeft, windowWidth, height } = bars
  const canvasRef = useRef<HTMLCanvasElement>(null)
  useLayoutEffect(() => {
    const canvas = canvasRef.current!
    // Lowers the pixel density for a very wide window, so the canvas does not exceed its largest
    // width.
    const scale = Math.min(devicePixelRatio, LARGEST_CANVAS_PX / windowWidth)
    canvas.width = Math.max(1, windowWidth * scale)
    canvas.height = height * scale
    const context = canvas.getContext('2d')
    if (!context) return
    // Must follow the sizing above, because setting a canvas's width or height resets its
    // transform and fill style.
    context.scale(scale, scale)
    // The 2D context cannot use CSS classes, so the colour is read from the element's computed
    // style.
    context.fillStyle = getComputedStyle(canvas).color
    drawBars(context, { values, totalWidth, windowLeft, windowWidth, height })
  }, [values, totalWidth, windowLeft, windowWidth, height])
  return (
    <canvas
      ref={canvasRef}
      data-waveform=""
      className="absolute top-1/2 -translate-y-1/2 text-clip-waveform transition-opacity duration-150"
      style={{ left: windowLeft, width: windowWidth, height, opacity }}
    />
  )
}
