import { type PointerEvent, type SyntheticEvent, useEffect, useRef } from 'react'

export const LONG_PRESS_MS = 450
const LONG_PRESS_MOVE_TOLERANCE_PX = 10
const LONG_PRESS_VIBRATE_MS = 10

/** Tells when a finger or a pen rests on an element. */
export function useLongPress(onLongPress: () => void) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const start = useRef({ x: 0, y: 0 })
  const hasFired = useRef(false)
  const cancel = () => clearTimeout(timer.current)
  const forget = () => void (hasFired.current = false)
  useEffect(() => () => clearTimeout(timer.current), [])

  return {
    handlers: {
      // A finger may slide away after a long press, and then no click follows that would end it.
      onKeyDown: forget,
      onPointerDown: ({ pointerType, clientX, clientY }: PointerEvent) => {
        forget()
        if (pointerType === 'mouse') return
        start.current = { x: clientX, y: clientY }
        cancel()
        timer.current = setTimeout(() => {
          hasFired.current = true
          navigator.vibrate?.(LONG_PRESS_VIBRATE_MS)
          onLongPress()
        }, LONG_PRESS_MS)
      },
      onPointerMove: ({ clientX, clientY }: PointerEvent) => {
        const distance = Math.hypot(clientX - start.current.x, clientY - start.current.y)
        if (distance > LONG_PRESS_MOVE_TOLERANCE_PX) cancel()
      },
      onPointerUp: cancel,
      onPointerCancel: cancel,
      onContextMenu: (event: SyntheticEvent) => {
        if (hasFired.current) event.preventDefault()
      },
    },
    /** Whether the click that comes now ends a long press; it is asked once for each. */
    consumeLongPress: (): boolean => {
      const isConsumed = hasFired.current
      hasFired.current = false
      return isConsumed
    },
  }
}
