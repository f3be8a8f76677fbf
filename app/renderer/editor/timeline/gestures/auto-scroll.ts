/*
 * Scrolls the timeline in both directions for as long as a polled pointer is near or beyond an
 * edge. The loop goes on without a pointer too, so the caller has to stop it.
 */
import type { PointerPlace } from '../state/index.ts'
import { clamp } from '../time/index.ts'

const THRESHOLD_PX = 50
const SPEED_PX = 2
const FASTEST_PX = 8

function stepOf(position: number, low: number, high: number): number {
  // The step is 1 px a frame 25 px inside the edge, 2 px on it and 6 px when 100 px outside, up to
  // 8. Towards the low edge it is negative.
  const push = (inside: number) =>
    clamp((SPEED_PX * (THRESHOLD_PX - inside)) / THRESHOLD_PX, 0, FASTEST_PX)
  return position - low < THRESHOLD_PX ? -push(position - low) : push(high - position)
}

/** Scrolls on every frame while the pointer is near an edge; returns what stops it. */
export function startAutoScroll(
  scroller: HTMLElement,
  rowsArea: HTMLElement,
  getPointer: () => PointerPlace | undefined,
): () => void {
  let frame = requestAnimationFrame(function scroll() {
    frame = requestAnimationFrame(scroll)
    const pointer = getPointer()
    if (!pointer) return
    const { left, right } = scroller.getBoundingClientRect()
    const { top, bottom } = rowsArea.getBoundingClientRect()
    scroller.scrollBy({ left: stepOf(pointer.clientX, left, right), behavior: 'instant' })
    rowsArea.scrollBy({ top: stepOf(pointer.clientY, top, bottom), behavior: 'instant' })
  })
  return () => cancelAnimationFrame(frame)
}
