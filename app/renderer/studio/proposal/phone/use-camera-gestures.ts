/*
 * Turns pointer events on an area into double taps and a pinch zoom. Pointers that are down are
 * kept by id; the second one starts a pinch, and moves then scale the zoom it began with. The
 * state lies in refs, so tracking a finger needs no render.
 */
import { type PointerEvent, useRef } from 'react'

type CameraGestures = {
  isEnabled: boolean
  canZoom: boolean
  currentZoom: () => number
  onZoom: (zoom: number) => void
  onDoubleTap: () => void
}

type Point = { x: number; y: number }

const DOUBLE_TAP = { ms: 300, pixels: 24 }
const TAKES_NO_GESTURES = 'button, a, input, textarea, [data-no-camera-gestures]'

const pointOf = ({ clientX, clientY }: PointerEvent): Point => ({ x: clientX, y: clientY })
const distanceOf = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

/** A double tap and a pinch, as handlers for the area that takes them. */
export function useCameraGestures(gestures: CameraGestures) {
  const pointers = useRef(new Map<number, Point>())
  // Spread and zoom at the start of the pinch. Each move is reckoned from these, so rounding does
  // not add up.
  const pinch = useRef<{ spread: number; zoom: number }>(undefined)
  const lastTap = useRef<Point & { at: number }>(undefined)

  function spread(): number {
    const [first, second] = pointers.current.values()
    return first && second ? distanceOf(first, second) : 0
  }

  function tap(event: PointerEvent): void {
    const previous = lastTap.current
    const isDouble =
      previous !== undefined &&
      event.timeStamp - previous.at < DOUBLE_TAP.ms &&
      distanceOf(previous, pointOf(event)) < DOUBLE_TAP.pixels
    // Forgets the pair, so that a third quick tap does not make another double tap with the
    // second.
    lastTap.current = isDouble ? undefined : { ...pointOf(event), at: event.timeStamp }
    if (isDouble) gestures.onDoubleTap()
  }

  function onLift(event: PointerEvent): void {
    // False for a press that began on a button or field, which was never stored and so is no tap.
    const wasDown = pointers.current.delete(event.pointerId)
    const wasPinching = pinch.current !== undefined
    if (pointers.current.size < 2) pinch.current = undefined
    if (wasDown && gestures.isEnabled && !wasPinching && pointers.current.size === 0) tap(event)
  }

  return {
    onPointerDown(event: PointerEvent): void {
      if (!gestures.isEnabled || (event.target as Element).closest(TAKES_NO_GESTURES)) return
      pointers.current.set(event.pointerId, pointOf(event))
      if (gestures.canZoom && pointers.current.size === 2) {
        pinch.current = { spread: spread(), zoom: gestures.currentZoom() }
      }
    },
    onPointerMove(event: PointerEvent): void {
      if (!pointers.current.has(event.pointerId)) return
      pointers.current.set(event.pointerId, pointOf(event))
      const start = pinch.current
      // Fingers that go from 100 to 150 px apart at zoom 1 ask for 1.5. A starting spread of 0 is
      // passed over, as it cannot divide; no range is applied here.
      if (start?.spread) gestures.onZoom((start.zoom * spread()) / start.spread)
    },
    onPointerUp: onLift,
    onPointerCancel: onLift,
  }
}
