import type { Brief } from '../../conversations/brief.ts'
import { type HeardVideo, isAnyHeard, wordsIn } from '../../media/heard-video.ts'
import { filled, listed, REPLIES } from '../../replies.ts'
import {
  askedOf,
  clockOf,
  type Place,
  type PlanLine,
  stretchOfPlace,
  withPlanLines,
} from '../../requests/index.ts'
import { stretchSaid } from '../../runs/film/said-parts.ts'

/** So much is only the last breath. */
const LEAST_MS = 1_000
/** Nobody misses less at the end of a clip. */
const NOTICEABLE_MS = 3_000

/** A brief without the parts that its videos don't have; none where there is no other part. */
type PartsThere = { brief?: Brief; remarks: string[] }

/** `videos` are those of the brief once somebody has listened to them. */
export function withPartsThere(brief: Brief, lengthMs: number, videos: HeardVideo[]): PartsThere {
  const shown = askedOf(brief.request).places.filter(({ isOut }) => !isOut)
  const isUnsaid = (place: Place): boolean =>
    place.from.said !== undefined &&
    isAnyHeard(videos) &&
    videos.every((video) => stretchSaid(wordsIn(video), place).length === 0)
  const isBehind = (place: Place): boolean =>
    lengthMs - stretchOfPlace(place, lengthMs).startMs < LEAST_MS
  const missing = shown.filter((place) => isUnsaid(place) || isBehind(place))
  const told = (text: string, places: Place[]): string =>
    filled(text, { end: clockOf(lengthMs), places: listed(places.map(({ phrase }) => phrase)) })
  const { unsaid, none, some, cut } = REPLIES.truth.missingParts
  if (missing.length === 0) {
    const long = shown.filter(({ to }) => to.share === 0 && to.ms - lengthMs > NOTICEABLE_MS)
    return { brief, remarks: long.length > 0 ? [told(cut, long)] : [] }
  }
  const isAll = missing.length === shown.length
  const text = missing.some(isUnsaid) ? unsaid : isAll ? none : some
  if (isAll) return { remarks: [told(text, missing)] }
  const ends = missing.map(({ phrase }): PlanLine => ['Ending', phrase])
  const isOfEach = brief.outputs === shown.length
  return {
    brief: {
      ...brief,
      request: withPlanLines(brief.request, ends),
      outputs: isOfEach ? brief.outputs - missing.length : brief.outputs,
    },
    remarks: [told(text, missing)],
  }
}
