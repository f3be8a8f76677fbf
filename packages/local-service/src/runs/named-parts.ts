import {
  type Film,
  lengthOf,
  type Part,
  partsIn,
  restOf,
  speechIn,
  spokenMomentIn,
  type Stretch,
  wholeSentencesIn,
} from '../choosing/index.ts'
import type { HeardVideo } from '../media/heard-video.ts'
import { type Asked, type Place, stretchOfPlace } from '../requests/index.ts'
import type { Moment } from './clips.ts'
import type { RunFilm } from './run-film.ts'
import { silentMomentsOf } from './silent-moments.ts'

/** The parts of the videos that a request names, to whole sentences. */
export type NamedParts = {
  shown: Part[]
  /** What lies beside those that are to be shown. */
  rest: Part[]
  leftOut: Part[]
}

/** What is longer is a choice of moments, and no clip of its own. */
const LONGEST_PART_MS = 185_000
const durationOf = ({ source }: HeardVideo): number => source.durationMs ?? 0

const inOrder = (parts: Part[]): Part[] =>
  parts.toSorted((left, right) => left.startMs - right.startMs)

export function namedPartsIn(places: Place[], videos: HeardVideo[]): NamedParts {
  const parts = videos.map((video): NamedParts => {
    const { mediaId } = video.source
    const speech = speechIn({ videos, barred: [] }, video)
    const named = places.map((place) => ({
      ...wholeSentencesIn(speech, stretchOfPlace(place, durationOf(video))),
      mediaId,
      isOut: place.isOut,
    }))
    const partsThat = (isOut: boolean): Part[] =>
      inOrder(named.flatMap(({ isOut: is, ...part }) => (is === isOut ? part : [])))
    const shown = partsThat(false)
    const rest = shown.length > 0 ? restOf(shown, durationOf(video)) : []
    return { shown, rest: rest.map((part) => ({ ...part, mediaId })), leftOut: partsThat(true) }
  })
  return {
    shown: parts.flatMap(({ shown }) => shown),
    rest: parts.flatMap(({ rest }) => rest),
    leftOut: parts.flatMap(({ leftOut }) => leftOut),
  }
}

/** What is left of a whole video. */
export function openPartsOf({ barred }: Film, video: HeardVideo): Stretch[] {
  const own = partsIn(barred, video)
  const endMs = durationOf(video)
  return own.length > 0 ? restOf(own, endMs) : [{ startMs: 0, endMs }]
}

/** "The part between 1 and 2 minutes" is a clip as it is; nothing where somebody has to choose. */
export function clipsOfParts(
  film: RunFilm,
  { topic, some, length }: Asked,
  request: string,
  count: number,
): Moment[] | undefined {
  const { named, videos } = film
  const isChoice = [topic, some, length].some(Boolean) || named.length !== count
  const isLong = named.some((part) => lengthOf(part) > LONGEST_PART_MS)
  if (isChoice || isLong || count === 0) return undefined
  return named.flatMap(({ mediaId, ...stretch }): Moment[] => {
    const video = videos.find(({ source }) => source.mediaId === mediaId)
    if (!video) return []
    const { source } = video
    const spoken = spokenMomentIn(speechIn(film, video), stretch)
    if (!spoken) return silentMomentsOf(source, [stretch], request)
    return [{ ...spoken, ...stretch, headline: spoken.title, source }]
  })
}
