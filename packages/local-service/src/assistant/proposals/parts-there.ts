import type { Brief } from '../../conversations/brief.ts'
import { filmWordOf } from '../../film-names/film-words.ts'
import { type HeardVideo, isAnyHeard, wordsIn } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { filled, listed, REPLIES } from '../../replies.ts'
import {
  askedOf,
  clockOf,
  type Place,
  type PlanLine,
  isOfWords,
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

/**
 * `heard` are the films once somebody has listened to them. Whoever then wants something else has given up
 * what isn't there.
 */
export function withPartsThere(
  brief: Brief,
  films: StoredMedia[],
  heard: HeardVideo[],
  isGivenUp: boolean,
): PartsThere {
  const shown = askedOf(brief.request).places.filter(({ isOut }) => !isOut)
  const isUnsaid = (place: Place): boolean =>
    isOfWords(place) &&
    isAnyHeard(heard) &&
    heard.every((video) => stretchSaid(wordsIn(video), place).length === 0)
  const endOf = ({ film }: Pick<Place, 'film'>): number => {
    const own = films.filter(({ mediaId }) => !film || film === filmWordOf(mediaId))
    return Math.max(...own.map(({ durationMs }) => durationMs ?? Infinity))
  }
  const isBehind = (place: Place): boolean =>
    endOf(place) - stretchOfPlace(place, endOf(place)).startMs < LEAST_MS
  const missing = shown.filter((place) => isUnsaid(place) || isBehind(place))
  const told = (text: string, places: Place[]): string =>
    filled(text, {
      end: clockOf(endOf(places[0]!)),
      places: listed(places.map(({ phrase }) => phrase)),
    })
  const { unsaid, none, some, cut } = REPLIES.truth.missingParts
  if (missing.length === 0) {
    const long = shown.filter(
      (place) => place.to.share === 0 && place.to.ms - endOf(place) > NOTICEABLE_MS,
    )
    return { brief, remarks: long.length > 0 ? [told(cut, long)] : [] }
  }
  const isAll = missing.length === shown.length
  const text = missing.some(isUnsaid) ? unsaid : isAll ? none : some
  if (isAll && !isGivenUp) return { remarks: [told(text, missing)] }
  const ends = missing.map(({ phrase }): PlanLine => ['Ending', phrase])
  const isOfEach = !isAll && brief.outputs === shown.length
  return {
    brief: {
      ...brief,
      request: withPlanLines(brief.request, ends),
      outputs: isOfEach ? brief.outputs - missing.length : brief.outputs,
    },
    remarks: isAll ? [] : [told(text, missing)],
  }
}
