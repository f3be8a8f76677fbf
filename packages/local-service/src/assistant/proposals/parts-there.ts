import type { Brief } from '../../conversations/brief.ts'
import { filled, listed, REPLIES } from '../../replies.ts'
import {
  askedOf,
  clockOf,
  type Place,
  type PlanLine,
  stretchOfPlace,
  withPlanLines,
} from '../../requests/index.ts'

/** So much is only the last breath. */
const LEAST_MS = 1_000
/** Nobody misses less at the end of a clip. */
const NOTICEABLE_MS = 3_000

/** A brief without the parts that lie behind the end of its videos; none where there is no other part. */
type PartsThere = { brief?: Brief; remarks: string[] }

export function withPartsThere(brief: Brief, lengthMs: number): PartsThere {
  const shown = askedOf(brief.request).places.filter(({ isOut }) => !isOut)
  const missing = shown.filter(
    (place) => lengthMs - stretchOfPlace(place, lengthMs).startMs < LEAST_MS,
  )
  const told = (text: string, places: Place[]): string =>
    filled(text, {
      end: clockOf(lengthMs),
      places: listed(places.map(({ phrase }) => phrase)),
    })
  const { none, some, cut } = REPLIES.truth.beyondEnd
  if (missing.length === 0) {
    const long = shown.filter(({ to }) => to.share === 0 && to.ms - lengthMs > NOTICEABLE_MS)
    return { brief, remarks: long.length > 0 ? [told(cut, long)] : [] }
  }
  if (missing.length === shown.length) return { remarks: [told(none, missing)] }
  const ends = missing.map(({ phrase }): PlanLine => ['Ending', phrase])
  const isOfEach = brief.outputs === shown.length
  return {
    brief: {
      ...brief,
      request: withPlanLines(brief.request, ends),
      outputs: isOfEach ? brief.outputs - missing.length : brief.outputs,
    },
    remarks: [told(some, missing)],
  }
}
