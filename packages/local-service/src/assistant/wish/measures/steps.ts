import { isAsWanted } from '../../../choosing/index.ts'
import { lengthToldIn, type Step } from '../../../requests/index.ts'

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

const SHORTEST_MS = 5_000
/** "A bit longer" is a quarter more. */
const SLIGHT = { more: 1.25, less: 0.8 }
/** Of a short clip, five seconds are more than a bit. */
const roundMsOf = (lengthMs: number): number => (lengthMs < 12_000 ? 1_000 : 5_000)

/** What is heard in a clip around its words */
const AIR_MS = 500

/** Whether a plan that tells one length may leave a clip of another one as it is */
function isAsTold(step: Step, lengthMs: number, toldMs: number): boolean {
  const told = lengthToldIn(`about ${toldMs / 1_000} seconds`)
  return told !== undefined && isAsWanted(lengthMs + (step === 'more' ? AIR_MS : -AIR_MS), told)
}

export function lengthMsAfter(step: Step, lengthMs: number, isSlight: boolean): number | undefined {
  if (isSlight) {
    const wantedMs = lengthMs * SLIGHT[step]
    const inRound = (roundMs: number): number => Math.round(wantedMs / roundMs) * roundMs
    const ms = inRound(roundMsOf(lengthMs))
    // A clip of 17 seconds lasts "about 15" already.
    return Math.max(SHORTEST_MS, isAsTold(step, lengthMs, ms) ? inRound(1_000) : ms)
  }
  const seconds = nextIn(SECONDS, step, lengthMs / 1_000)
  return seconds && seconds * 1_000
}
