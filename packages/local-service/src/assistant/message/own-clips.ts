import type { Stretch } from '../../choosing/index.ts'
import {
  askedOf,
  isOfClipLength,
  partsOfClips,
  type Place,
  placeOfTopic,
} from '../../requests/index.ts'

/** What one clip of a plan is to show: a part of the film, or what is said of a topic; any moment where it has neither. */
export type OwnClip = { place?: Place; phrase?: string }

/** The clips of a plan one by one, each with what it alone is to show. */
export function ownClipsOf(request: string, count: number): OwnClip[] {
  const { places, topic, shares = [], some = [] } = askedOf(request, count)
  // Of chapters, each clip is found in its own.
  const chapters = places.filter(({ isWithin, name }) => isWithin && name)
  const parts = chapters.length === places.length ? chapters : partsOfClips(places, count)
  if (parts.length === count) return parts.map((place) => ({ place }))
  const own = [...shares, ...some].flatMap((topic) => {
    const { phrase } = topic
    const place = placeOfTopic(phrase)
    return Array.from({ length: topic.count ?? 1 }, () => (place ? { place } : { phrase }))
  })
  const rest = topic && shares.length === 0 ? { phrase: topic.phrase } : {}
  return Array.from({ length: count }, (_, at) => own[at] ?? rest)
}

/** What a clip is called before it is made */
export const calledBy = ({ place, phrase }: OwnClip): string => phrase ?? place?.name ?? ''

/** The stretch of a film that a place names by its times; nothing where that depends on the film. */
export const stretchTold = (place?: Place): Stretch | undefined =>
  place && isOfClipLength(place) && !place.from.said && place.from.share === 0
    ? { startMs: place.from.ms, endMs: place.to.ms }
    : undefined
