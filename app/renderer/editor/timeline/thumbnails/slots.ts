/*
 * Divides a filmstrip into equal slots and picks the content time whose frame each slot shows.
 * `filmstripSlots` builds only the slots around the visible range and gives each a centre time.
 * `filmstripFrameTime` then rounds that time to a step, such as `snapStepForZoom` returns, and
 * keeps it between the first and last grid times.
 */
import type { VisibleRange } from '../state/index.ts'
import { clamp } from '../time/index.ts'

const GRID_SECONDS = 0.25
const COARSEST_STEP_SECONDS = 16

export type FilmstripSlot = { index: number; left: number; width: number; centerTime: number }

/** Frames are asked for on this grid, so that neighbouring zooms want the same ones. */
export function snapStepForZoom(spanSeconds: number): number {
  let step = GRID_SECONDS
  // A span of 7.9 s allows steps up to 1.975, so doubling from 0.25 stops at 1.
  while (step * 2 <= Math.min(spanSeconds / 4, COARSEST_STEP_SECONDS)) step *= 2
  return step
}

export function filmstripSlots(
  totalWidth: number,
  slotWidth: number,
  contentStart: number,
  contentSpan: number,
  range: VisibleRange | null,
): { slots: FilmstripSlot[]; slotCount: number } {
  if (totalWidth <= 0 || slotWidth <= 0 || contentSpan <= 0) return { slots: [], slotCount: 0 }
  const slotCount = Math.max(1, Math.ceil(totalWidth / slotWidth))
  const slots: FilmstripSlot[] = []
  if (!range) return { slots, slotCount }
  const last = Math.min(slotCount - 1, Math.ceil(range.maxLeft / slotWidth))
  for (let index = Math.max(0, Math.floor(range.minLeft / slotWidth)); index <= last; index++) {
    // The last slot may overhang: in 110 px with slots of 100 its centre is at 150, so the share
    // is held at 1.
    const share = clamp(((index + 0.5) * slotWidth) / totalWidth, 0, 1)
    slots.push({
      index,
      left: Math.round(index * slotWidth),
      width: Math.ceil(slotWidth),
      centerTime: contentStart + share * contentSpan,
    })
  }
  return { slots, slotCount }
}

export function filmstripFrameTime(
  { index, centerTime }: FilmstripSlot,
  slotCount: number,
  contentStart: number,
  contentSpan: number,
  step: number,
): number {
  const end = contentStart + contentSpan
  const onGrid = (round: (value: number) => number, time: number) =>
    round(time / GRID_SECONDS) * GRID_SECONDS
  // Content from 1.05 to 1.2 holds no grid time. Rounding inwards would give a first of 1.25 and a
  // last of 1, so both ends go to the nearest grid time.
  const hasGridTime = onGrid(Math.ceil, contentStart) <= end
  const first = onGrid(hasGridTime ? Math.ceil : Math.round, contentStart)
  const last = onGrid(hasGridTime ? Math.floor : Math.round, end)
  if (index === 0) return first
  if (index === slotCount - 1) return last
  return clamp(Math.round(centerTime / step) * step, first, last)
}
