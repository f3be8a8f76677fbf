import {
  doOverlap,
  type Film,
  type Part,
  partsIn,
  restOf,
  speechIn,
  type Stretch,
  wholeSentencesIn,
} from '../../choosing/index.ts'
import { filmWordOf } from '../../film-names/film-words.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import { isOfClipLength, isOfWords, type Place, stretchOfPlace } from '../../requests/index.ts'
import { questionRoundOf } from './questions.ts'
import { stretchSaid } from './said-parts.ts'

const isOfFilm = ({ film }: Place, { source }: HeardVideo): boolean =>
  !film || film === filmWordOf(source.mediaId)

/** A part of a video that is asked for */
export type NamedPart = Part &
  Pick<Place, 'isWithin' | 'name' | 'count'> & {
    /** Its place among those that are named */
    at: number
  }

/** The parts of the videos that a request names, to whole sentences. */
type NamedParts = {
  /** In the order in which they are named */
  shown: NamedPart[]
  /** What lies beside those that are to be shown. */
  rest: Part[]
  leftOut: Part[]
}

/** Whoever tells a clip by its times means these, and not the next long sentence. */
const NEAR_MS = 2_500
const durationOf = ({ source }: HeardVideo): number => source.durationMs ?? 0

export function namedPartsIn(places: Place[], videos: HeardVideo[]): NamedParts {
  const parts = videos.map((video) => {
    const { mediaId } = video.source
    const speech = speechIn({ videos, barred: [] }, video)
    const stretchesOf = (place: Place): Stretch[] => {
      if (place.isOfAsker) return []
      if (place.isOfQuestions) return questionRoundOf(video)
      if (isOfWords(place)) return stretchSaid(speech.words, place, durationOf(video))
      const farthestMs = isOfClipLength(place) && !place.isOut ? NEAR_MS : undefined
      return [wholeSentencesIn(speech, stretchOfPlace(place, durationOf(video)), farthestMs)]
    }
    const partsThat = (isOut: boolean): NamedPart[] =>
      places
        .filter((place) => place.isOut === isOut && isOfFilm(place, video))
        .flatMap((place) => {
          const { isWithin = place.isOfQuestions, name, count } = place
          return stretchesOf(place).map((stretch) => ({
            ...stretch,
            mediaId,
            isWithin,
            name,
            count,
            at: places.indexOf(place),
          }))
        })
    const shown = partsThat(false)
    const rest = shown.length > 0 ? restOf(shown, durationOf(video)) : []
    return { shown, rest: rest.map((part) => ({ ...part, mediaId })), leftOut: partsThat(true) }
  })
  return {
    shown: parts.flatMap(({ shown }) => shown).toSorted((one, next) => one.at - next.at),
    rest: parts.flatMap(({ rest }) => rest),
    leftOut: parts.flatMap(({ leftOut }) => leftOut),
  }
}

/** What may be shown of a stretch of a video, or of all of it. */
export function openPartsOf(
  { barred }: Film,
  video: HeardVideo,
  stretch: Stretch = { startMs: 0, endMs: durationOf(video) },
): Stretch[] {
  const own = partsIn(barred, video).filter((part) => doOverlap(part, stretch))
  const { startMs, endMs } = stretch
  return own.length > 0 ? restOf([{ startMs: 0, endMs: startMs }, ...own], endMs) : [stretch]
}
