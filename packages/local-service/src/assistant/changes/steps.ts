import type { Step } from '../../requests/index.ts'

/** Numbers and lengths that people ask for. */
const COUNTS = [1, 2, 3, 5, 8, 10, 15, 20, 30]
const SECONDS = [5, 10, 15, 20, 30, 45, 60, 90, 120, 180, 240, 300, 420, 600, 900, 1_200, 1_800]
/** A smaller difference is hardly noticed. */
const NOTICEABLE = 1.3

const nextIn = (values: number[], step: Step, from: number): number | undefined =>
  step === 'less'
    ? values.findLast((value) => value <= from / NOTICEABLE)
    : values.find((value) => value >= from * NOTICEABLE)

/** Who wants "fewer" or "longer" ones gets a number and a length that they can see in the plan. */
export const countAfter = (step: Step, count: number): number | undefined =>
  nextIn(COUNTS, step, count)

/** "A bit longer" is a quarter more. */
const SLIGHT = { more: 1.25, less: 0.8 }
const SHORTEST_MS = 5_000

export function lengthMsAfter(
  step: Step,
  lengthMs: number,
  isSlight: boolean,
  roundMs = SHORTEST_MS,
): number | undefined {
  if (isSlight)
    return Math.max(SHORTEST_MS, Math.round((lengthMs * SLIGHT[step]) / roundMs) * roundMs)
  const seconds = nextIn(SECONDS, step, lengthMs / 1_000)
  return seconds && seconds * 1_000
}
