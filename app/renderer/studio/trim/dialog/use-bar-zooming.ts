/*
 * Turns the wheel and two-finger pinches on the bar into the editor's zoom and pan calls. Both
 * hooks keep a gesture's progress in refs, so tracking it causes no render; only the editor calls
 * change what is shown.
 */
import { type PointerEvent, useEffect, useEffectEvent, useRef } from 'react'

import { barFractionOf, type TrimEditor } from '../model/index.ts'

/**
 * A deltaY of 100 gives a factor of 1.5 and so a longer window, and -100 gives 0.5. Factors at or
 * below zero end at the smallest window.
 */
const ZOOM_PER_WHEEL_PIXEL = 0.005

/** The wheel pans, and with Ctrl or Cmd zooms. React's own wheel listener could not cancel it. */
export function useBarWheel(bar: HTMLElement | null, editor: TrimEditor): void {
  const pan = useRef({ seconds: 0, frame: 0 })
  const turn = useEffectEvent((event: WheelEvent) => {
    const isZooming = event.ctrlKey || event.metaKey
    // With the whole media in view there is nothing to pan, so a plain wheel is left to the page.
    if (!bar?.clientWidth || (!isZooming && !editor.isZoomedIn)) return
    event.preventDefault()
    if (isZooming) {
      const factor = 1 + event.deltaY * ZOOM_PER_WHEEL_PIXEL
      return editor.handleZoomBy(factor, barFractionOf(bar, event.clientX))
    }
    const pixels = event.deltaX || event.deltaY
    // On a 1000px bar showing 20 seconds, 50 pixels are 1 second. Events add up here, and one
    // frame pans by the sum.
    pan.current.seconds += (pixels * editor.zoomWindowDuration) / bar.clientWidth
    pan.current.frame ||= requestAnimationFrame(() => {
      editor.handlePan(pan.current.seconds)
      pan.current = { seconds: 0, frame: 0 }
    })
  })
  useEffect(() => {
    bar?.addEventListener('wheel', turn, { passive: false })
    return () => bar?.removeEventListener('wheel', turn)
  }, [bar])
}

/** Handlers for the bar, which see a second finger before the handles do. */
export function useBarPinch(editor: TrimEditor) {
  const pointers = useRef(new Map<number, { x: number; y: number }>())
  const start = useRef<{ distance: number; window: number }>(undefined)

  function measure() {
    // The two pointers that have been down longest count; a third finger changes nothing while
    // both stay.
    const [a, b] = pointers.current.values()
    return a && b && { distance: Math.hypot(a.x - b.x, a.y - b.y), middle: (a.x + b.x) / 2 }
  }

  // Takes a new baseline whenever a finger comes or goes, so the zoom does not jump. Fewer than
  // two fingers leave it undefined, which ends the pinch.
  function restart(): void {
    const pinch = editor.canZoom ? measure() : undefined
    start.current = pinch && { distance: pinch.distance, window: editor.zoomWindowDuration }
  }

  const track = ({ pointerId, clientX: x, clientY: y }: PointerEvent) =>
    pointers.current.set(pointerId, { x, y })

  function forget({ pointerId }: PointerEvent): void {
    pointers.current.delete(pointerId)
    restart()
  }

  return {
    onPointerDownCapture(event: PointerEvent): void {
      // A mouse that was released outside the bar has never been seen going up.
      if (event.isPrimary) pointers.current.clear()
      track(event)
      restart()
      if (!start.current) return
      event.stopPropagation()
      // The first finger may already have begun a drag, which must not go on beneath the pinch.
      editor.cancelGesture()
    },
    onPointerMoveCapture(event: PointerEvent): void {
      if (!pointers.current.has(event.pointerId)) return
      track(event)
      const pinch = measure()
      if (!start.current || !pinch?.distance) return
      // Spreading the fingers from 100 to 200 pixels turns a 20 second window into 10, held at the
      // point midway between them.
      editor.handleZoomAtPoint(
        (start.current.window * start.current.distance) / pinch.distance,
        barFractionOf(event.currentTarget, pinch.middle),
      )
    },
    onPointerUpCapture: forget,
    onPointerCancelCapture: forget,
  }
}
