import { type PointerEvent as ReactPointerEvent, useEffect, useRef } from 'react'

export type PointerDrag = {
  /** `dx` and `dy` are the client pixels travelled since the press. */
  onMove: (move: { event: PointerEvent; dx: number; dy: number }) => void
  onEnd: (outcome: 'released' | 'cancelled') => void
  /** The travel, in client pixels, before the first move counts. */
  threshold?: number
}

/**
 * Follows a press until it ends. The listeners are the window's, so a drag outlasts the element
 * that it began on; it is cancelled when the component goes.
 */
export function usePointerDrag(): (press: ReactPointerEvent, drag: PointerDrag) => void {
  const cancel = useRef<() => void>(undefined)
  useEffect(() => () => cancel.current?.(), [])

  return ({ currentTarget, pointerId, clientX, clientY }, { onMove, onEnd, threshold = 0 }) => {
    cancel.current?.()
    const listening = new AbortController()
    let hasStarted = false

    function listen(
      type: `pointer${'move' | 'up' | 'cancel'}`,
      handle: (event: PointerEvent) => void,
    ) {
      window.addEventListener(type, (event) => event.pointerId === pointerId && handle(event), {
        capture: true,
        signal: listening.signal,
      })
    }

    function end(outcome: 'released' | 'cancelled'): void {
      listening.abort()
      cancel.current = undefined
      onEnd(outcome)
    }

    listen('pointermove', (event) => {
      const dx = event.clientX - clientX
      const dy = event.clientY - clientY
      const travel = Math.hypot(dx, dy)
      hasStarted ||= travel > 0 && travel >= threshold
      if (hasStarted) onMove({ event, dx, dy })
    })
    listen('pointerup', () => end('released'))
    listen('pointercancel', () => end('cancelled'))
    cancel.current = () => end('cancelled')
    currentTarget.setPointerCapture(pointerId)
  }
}
