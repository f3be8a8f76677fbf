/*
 * Follows a pointer from press to lift and reports its place and its distance from the press.
 */
import { type PointerEvent, useRef } from 'react'

type Follow = (pointer: { x: number; y: number; dx: number; dy: number }) => void

/** Handlers for a handle. `begin` answers a press with what follows the pointer, or refuses it. */
export function useHandleDrag(
  begin: (press: PointerEvent<HTMLElement>) => Follow | undefined,
  onEnd?: () => void,
) {
  // Undefined between drags, so the moves of a hovering mouse do nothing.
  const drag = useRef<{ x: number; y: number; follow: Follow }>(undefined)

  function onPointerMove({ clientX: x, clientY: y }: PointerEvent): void {
    drag.current?.follow({ x, y, dx: x - drag.current.x, dy: y - drag.current.y })
  }

  // Runs `onEnd` after a refused press too, so that callback must not count on a drag.
  function end(): void {
    drag.current = undefined
    onEnd?.()
  }

  return {
    onPointerDown(press: PointerEvent<HTMLElement>): void {
      const follow = begin(press)
      if (!follow) return
      // Keeps moves and the lift coming when the pointer leaves the handle.
      press.currentTarget.setPointerCapture(press.pointerId)
      drag.current = { x: press.clientX, y: press.clientY, follow }
      // Reports the press as a move by 0, so a mere tap already sets a value.
      onPointerMove(press)
    },
    onPointerMove,
    onPointerUp: end,
    onPointerCancel: end,
  }
}

export const between = (least: number, value: number, most: number): number =>
  Math.max(least, Math.min(most, value))
