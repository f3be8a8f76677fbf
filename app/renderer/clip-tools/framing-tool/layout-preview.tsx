/*
 * Paints a small picture of one layout from the frame that the player shows now, and again for
 * each new frame. Until the live canvas has a frame it uses the still, and with neither it leaves
 * the canvas as it is.
 */
import { useEffect, useRef } from 'react'

import { canvasFrameOf, type SourceFrameReader } from '../framing/source/index.ts'
import { drawLayoutBackground, type LayoutFrame, type LayoutFraming } from '../layouts/index.ts'

const PREVIEW_WIDTH = 180

type LayoutPreviewProps = {
  framing: LayoutFraming
  displayAspect: number
  live: SourceFrameReader
  still: LayoutFrame | null
}

/** The player's moment in a layout. */
export function LayoutPreview({ framing, displayAspect, live, still }: LayoutPreviewProps) {
  const canvas = useRef<HTMLCanvasElement>(null)

  useEffect(() => {
    let request: number | undefined
    function draw(): void {
      // Cleared first, so that the next source frame can ask for another drawing.
      request = undefined
      const context = canvas.current?.getContext('2d')
      const frame = canvasFrameOf(live.canvas) ?? still
      if (!context || !frame) return
      context.clearRect(0, 0, context.canvas.width, context.canvas.height)
      drawLayoutBackground(context, frame, framing)
    }
    draw()
    // Several source frames before the next repaint share one request and so cost one drawing.
    const unsubscribe = live.subscribeFrame(() => (request ??= requestAnimationFrame(draw)))
    return () => {
      unsubscribe()
      // A drawing already asked for would otherwise still run with the old framing.
      if (request !== undefined) cancelAnimationFrame(request)
    }
  }, [framing, live, still])

  return (
    <canvas
      ref={canvas}
      aria-hidden
      width={PREVIEW_WIDTH}
      height={Math.round(PREVIEW_WIDTH / displayAspect)}
      className="aspect-9/16 w-full object-contain"
    />
  )
}
