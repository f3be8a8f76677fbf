/*
 * Measures the room for the canvas and keeps its zoom and pan. A ResizeObserver and a native wheel
 * listener live as long as the area element does, while the pointer handlers are returned for the
 * caller to spread on that element. All gestures need Ctrl or Meta; without it the events pass on
 * untouched to what lies inside.
 */
import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react'

const CANVAS_ZOOM = { initial: 0.85, min: 0.25, max: 4 }
const CENTRED = { x: 0, y: 0 }
/** In pixels: at its first zoom the canvas stays clear of the floating settings bar. */
export const CANVAS_MARGIN = { top: 60, bottom: 12 }

/**
 * Dividing by the first zoom cancels it out in the height. An area 672 high leaves 600 after the
 * margins, reported as about 706; a picture fitted to that height and shown at 0.85 is 600 high
 * again.
 */
function roomOf({ clientWidth, clientHeight }: HTMLElement) {
  const clear = Math.max(0, clientHeight - CANVAS_MARGIN.top - CANVAS_MARGIN.bottom)
  return { width: clientWidth, height: clear / CANVAS_ZOOM.initial }
}

const hasModifier = (event: { ctrlKey: boolean; metaKey: boolean }) =>
  event.ctrlKey || event.metaKey

export type CanvasView = ReturnType<typeof useCanvasView>

/** The room for the canvas, and how the canvas is zoomed and moved in it. */
export function useCanvasView(area: HTMLElement | null) {
  const [size, setSize] = useState({ width: 0, height: 0 })
  const [zoom, setZoom] = useState(CANVAS_ZOOM.initial)
  const [pan, setPan] = useState(CENTRED)
  const [isPanning, setPanning] = useState(false)
  const grip = useRef(CENTRED)

  useEffect(() => {
    if (!area) return
    const observer = new ResizeObserver(() => setSize(roomOf(area)))
    observer.observe(area)
    const onWheel = (event: WheelEvent) => {
      if (!hasModifier(event)) return
      event.preventDefault()
      const factor = event.deltaY > 0 ? 0.9 : 1.1
      // Works from the previous zoom, since the listener is not renewed when the zoom changes. One
      // notch from 0.85 gives 0.935 or 0.765, and the result stays between 0.25 and 4.
      setZoom((zoom) => Math.min(CANVAS_ZOOM.max, Math.max(CANVAS_ZOOM.min, zoom * factor)))
    }
    // Must not be passive, or preventDefault would be ignored and the browser would zoom the page.
    area.addEventListener('wheel', onWheel, { passive: false })
    return () => {
      observer.disconnect()
      area.removeEventListener('wheel', onWheel)
    }
  }, [area])

  const handlers = {
    onPointerDownCapture(event: PointerEvent) {
      if (!hasModifier(event)) return
      // In the capture phase this keeps the press from the items on the canvas, which would
      // otherwise react to it as well. The pointer capture then keeps the moves coming outside the
      // area, and losing it is what ends the panning.
      event.stopPropagation()
      event.currentTarget.setPointerCapture(event.pointerId)
      // The grip is the pointer less the current pan, so the picture does not jump: pressed at x
      // 300 with a pan of 20 it is 280, and a move to 350 gives a pan of 70.
      grip.current = { x: event.clientX - pan.x, y: event.clientY - pan.y }
      setPanning(true)
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      if (isPanning) setPan({ x: clientX - grip.current.x, y: clientY - grip.current.y })
    },
    onLostPointerCapture: () => setPanning(false),
    onDoubleClickCapture(event: MouseEvent) {
      if (!hasModifier(event)) return
      event.stopPropagation()
      setZoom(CANVAS_ZOOM.initial)
      setPan(CENTRED)
    },
  }
  return { size, zoom, setZoom, pan, isPanning, handlers }
}
