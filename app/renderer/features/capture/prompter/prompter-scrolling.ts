import { type RefObject, useEffect, useEffectEvent } from 'react'

export const SPEED_RANGE = { min: 1, max: 10, initial: 3 }

export type ScrollDirection = -1 | 1

/** A frame that comes late, as after the window was hidden, must not skip lines. */
const LONGEST_FRAME_SECONDS = 0.1

/** In pixels per second. */
export function prompterScrollSpeed(speed: number): number {
  return 10 + ((speed - SPEED_RANGE.min) / (SPEED_RANGE.max - SPEED_RANGE.min)) * 60
}

/** Scrolls for as long as there is a direction. */
export function useSteadyScroll(
  area: RefObject<HTMLElement | null>,
  direction: ScrollDirection | undefined,
  speed: number,
): void {
  const pixelsIn = useEffectEvent((seconds: number) => prompterScrollSpeed(speed) * seconds)
  useEffect(() => {
    if (!direction) return
    let carried = 0
    let previous: number | undefined
    let frame = requestAnimationFrame(function step(now) {
      carried += pixelsIn(Math.min(LONGEST_FRAME_SECONDS, (now - (previous ?? now)) / 1000))
      previous = now
      const whole = Math.floor(carried)
      carried -= whole
      if (whole > 0) area.current?.scrollBy(0, direction * whole)
      frame = requestAnimationFrame(step)
    })
    return () => cancelAnimationFrame(frame)
  }, [area, direction])
}
