import { useCallback, useEffect, useRef } from 'react'

export type PointerPlace = Pick<PointerEvent, 'clientX' | 'clientY' | 'altKey' | 'metaKey'>

export type PointerGesture = {
  /** Also called when Alt or Meta changes while the pointer rests. */
  onMove: (pointer: PointerPlace) => void
  /** Not called when the gesture is broken off. */
  onRelease?: () => void
  /** Called however the gesture ends, before `onRelease`. */
  onEnd?: () => void
  /** Shown everywhere once the pointer has moved. */
  cursor?: string
}

/** A captured pointer shows the cursor of its holder everywhere, and nothing beneath reacts to it. */
function holdPointer(pointerId: number, cursor: string): HTMLElement {
  const holder = document.body.appendChild(document.createElement('div'))
  holder.style.cursor = cursor
  holder.setPointerCapture(pointerId)
  return holder
}

const HOLD_AFTER_PX = 4

function followPointer(press: PointerPlace, gesture: PointerGesture): () => void {
  const listening = new AbortController()
  const options = { signal: listening.signal, capture: true }
  const { clientX: fromX, clientY: fromY } = press
  let last: PointerPlace | undefined
  let holder: HTMLElement | undefined

  function end(): void {
    if (listening.signal.aborted) return
    listening.abort()
    holder?.remove()
    gesture.onEnd?.()
  }
  function move({ clientX, clientY, altKey, metaKey, pointerId, isTrusted }: PointerEvent): void {
    last = { clientX, clientY, altKey, metaKey }
    // Holding at once would take the click away from a hand that only trembles.
    const hasTravelled = Math.hypot(clientX - fromX, clientY - fromY) >= HOLD_AFTER_PX
    if (gesture.cursor && hasTravelled && isTrusted) {
      holder ??= holdPointer(pointerId, gesture.cursor)
    }
    gesture.onMove(last)
  }
  function changeModifier({ key, altKey, metaKey }: KeyboardEvent): void {
    if (last && (key === 'Alt' || key === 'Meta')) gesture.onMove({ ...last, altKey, metaKey })
  }
  function release(): void {
    end()
    gesture.onRelease?.()
  }

  window.addEventListener('pointermove', move, options)
  window.addEventListener('pointerup', release, options)
  window.addEventListener('pointercancel', end, options)
  window.addEventListener('keydown', changeModifier, options)
  window.addEventListener('keyup', changeModifier, options)
  return end
}

type StartGesture = (press: PointerPlace, gesture: PointerGesture) => void

/** Follows the pointer over the whole page, from a press until its release or the caller's removal. */
export function usePointerGesture(): StartGesture {
  const breakOff = useRef<() => void>(undefined)
  useEffect(() => () => breakOff.current?.(), [])
  return useCallback((press, gesture) => {
    breakOff.current?.()
    breakOff.current = followPointer(press, gesture)
  }, [])
}
