import {
  lengthOf,
  type Part,
  restOf,
  speechIn,
  type Stretch,
  wholeSentencesIn,
} from '../../choosing/index.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import { type Asked, type Place, stretchOfPlace } from '../../requests/index.ts'
import { questionRoundOf } from './questions.ts'

/** The parts of the videos that a request names, to whole sentences. */
export type NamedParts = {
  shown: Part[]
  /** Whether they are wanted as they are, and not as places to find something in. */
  isOfWhole: boolean
  /** What lies beside those that are to be shown. */
  rest: Part[]
  leftOut: Part[]
}

/** What is longer is a choice of moments, and no clip of its own; beside a topic, it is the place to look for it. */
const LONGEST_PART_MS = 185_000
const LONGEST_BESIDE_TOPIC_MS = 90_000

const durationOf = ({ source }: HeardVideo): number => source.durationMs ?? 0

const inOrder = (parts: Part[]): Part[] =>
  parts.toSorted((left, right) => left.startMs - right.startMs)

export function namedPartsIn(places: Place[], videos: HeardVideo[]): NamedParts {
  const parts = videos.map((video) => {
    const { mediaId } = video.source
    const speech = speechIn({ videos, barred: [] }, video)
    const stretchesOf = (place: Place): Stretch[] =>
      place.isOfQuestions
        ? place.isOfAsker
          ? []
          : questionRoundOf(video, place.isOut)
        : [wholeSentencesIn(speech, stretchOfPlace(place, durationOf(video)))]
    const named = places.flatMap((place) =>
      stretchesOf(place).map((stretch) => ({ ...stretch, mediaId, isOut: place.isOut })),
    )
    const partsThat = (isOut: boolean): Part[] =>
      inOrder(named.flatMap(({ isOut: is, ...part }) => (is === isOut ? part : [])))
    const shown = partsThat(false)
    const rest = shown.length > 0 ? restOf(shown, durationOf(video)) : []
    return { shown, rest: rest.map((part) => ({ ...part, mediaId })), leftOut: partsThat(true) }
  })
  return {
    shown: parts.flatMap(({ shown }) => shown),
    isOfWhole: places.every(
      ({ isOut, isWithin, isOfQuestions }) => isOut || !(isWithin || isOfQuestions),
    ),
    rest: parts.flatMap(({ rest }) => rest),
    leftOut: parts.flatMap(({ leftOut }) => leftOut),
  }
}

/** Somebody has told a part by its times, and not as "the last two minutes". */
const isOfClock = ({ phrase, isOut }: Place): boolean => isOut || /^\d/.test(phrase)

/**
 * Whether so many clips are just the parts that a request names: "the part between 1 and 2 minutes" is a
 * clip as it is. Of further ones, only times tell that nobody has to choose.
 */
export function areClips(
  named: Part[],
  { wanted, length, places, isMore }: Asked,
  count: number,
): boolean {
  const isOfTimes = places.every(isOfClock)
  const mostMs = wanted.length > 0 ? LONGEST_BESIDE_TOPIC_MS : LONGEST_PART_MS
  return (
    count > 0 &&
    named.length === count &&
    length === undefined &&
    (isOfTimes || (wanted.length === 0 && !isMore)) &&
    named.every((part) => lengthOf(part) <= mostMs)
  )
}
