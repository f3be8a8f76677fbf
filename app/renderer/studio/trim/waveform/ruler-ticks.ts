/**
 * Chooses round times for the ruler and places them as percentages of the visible window.
 */
const STEPS = [1, 2, 5, 10, 15, 30, 60, 120, 300, 600, 1800, 3600]
const MOST_STEPS_IN_VIEW = 6

/** A label further right would run past the edge. */
const LAST_TICK_PCT = 92

export function rulerTicksOf(offset: number, window: number): { time: number; pct: number }[] {
  // A window of 30 gives a step of 5, as 30 / 5 is 6. From an offset of 7 the first tick is 10, at
  // 10 %.
  const step = STEPS.find((each) => window / each <= MOST_STEPS_IN_VIEW) ?? STEPS.at(-1)!
  const first = Math.ceil(offset / step)
  return Array.from({ length: Math.floor(window / step) + 1 }, (_, index) => (first + index) * step)
    .map((time) => ({ time, pct: ((time - offset) / window) * 100 }))
    .filter(({ pct }) => pct <= LAST_TICK_PCT)
}
