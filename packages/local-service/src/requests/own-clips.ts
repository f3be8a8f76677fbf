import { askedOf } from './asked.ts'
import { isOfClipLength, type Place, placeOfTopic } from './lists/places.ts'

/** What one clip of a plan is to show: a part of the film, or what is said of a topic; any moment where it has neither. */
export type OwnClip = {
  place?: Place
  /** Further parts in the same clip */
  sequels?: Place[]
  phrase?: string
}

/** The places that a plan takes its clips from, one for each; none where any of them may come from any. */
function clipsOfPlaces(places: Place[], count: number): OwnClip[] {
  const shown = places.filter(({ isOut }) => !isOut)
  // Of chapters, each clip is found in its own.
  const areOwn = shown.every(
    (place) => place.count !== undefined || isOfClipLength(place) || (place.isWithin && place.name),
  )
  const each = shown.reduce<OwnClip[]>((clips, place) => {
    const last = clips.at(-1)
    if (place.count === 0 && last)
      return [...clips.slice(0, -1), { ...last, sequels: [...(last.sequels ?? []), place] }]
    return [...clips, ...Array.from({ length: place.count ?? 1 }, () => ({ place }))]
  }, [])
  // Of more parts than clips, nobody can tell yet which are wanted.
  const isSpare = count > 1 && each.length > count
  return areOwn && (each.length === count || isSpare) ? each : []
}

/** The clips of a plan one by one, each with what it alone is to show. */
export function ownClipsOf(request: string, count: number): OwnClip[] {
  const { places, topic, shares = [], some = [] } = askedOf(request, count)
  const clips = clipsOfPlaces(places, count)
  if (clips.length > 0) return clips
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
export const stretchTold = (place?: Place): { startMs: number; endMs: number } | undefined =>
  place && isOfClipLength(place) && !place.from.said && place.from.share === 0
    ? { startMs: place.from.ms, endMs: place.to.ms }
    : undefined
