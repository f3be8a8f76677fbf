import { spokenMomentIn } from '../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import { type Asked, type Place, stretchOfPlace } from '../requests/index.ts'
import type { Moment, Stretch, Taken } from './clips.ts'
import { titleOf } from './source-title.ts'

/** The parts of the videos that a request names: those that it shows, and all that it doesn't. */
export type NamedParts = { shown: Taken[]; leftOut: Taken[] }

/** What is longer is a choice of moments, and no clip of its own. */
const LONGEST_PART_MS = 185_000
/** Shorter rests between two parts are none. */
const SHORTEST_MS = 500

const durationOf = ({ source }: HeardVideo): number => source.durationMs ?? 0

const inOrder = <Part extends Stretch>(parts: Part[]): Part[] =>
  parts.toSorted((left, right) => left.startMs - right.startMs)

/** What these stretches leave of a video. */
function restOf(stretches: Stretch[], durationMs: number): Stretch[] {
  const rest: Stretch[] = []
  let startMs = 0
  for (const stretch of [...inOrder(stretches), { startMs: durationMs, endMs: durationMs }]) {
    if (stretch.startMs - startMs >= SHORTEST_MS) rest.push({ startMs, endMs: stretch.startMs })
    startMs = Math.max(startMs, stretch.endMs)
  }
  return rest
}

export function namedPartsIn(places: Place[], videos: HeardVideo[]): NamedParts {
  const parts = videos.map((video): NamedParts => {
    const { mediaId } = video.source
    const stretchesOf = (isOut: boolean): Taken[] =>
      places
        .filter((place) => place.isOut === isOut)
        .map((place) => ({ ...stretchOfPlace(place, durationOf(video)), mediaId }))
    const shown = inOrder(stretchesOf(false))
    const rest = shown.length > 0 ? restOf(shown, durationOf(video)) : []
    return { shown, leftOut: [...stretchesOf(true), ...rest.map((part) => ({ ...part, mediaId }))] }
  })
  return {
    shown: parts.flatMap(({ shown }) => shown),
    leftOut: parts.flatMap(({ leftOut }) => leftOut),
  }
}

/** What is left of a whole video, to whole sentences where it was cut. */
export function keptPartsOf(leftOut: Taken[], video: HeardVideo): Stretch[] {
  const durationMs = durationOf(video)
  const speech = { words: wordsIn(video), durationMs }
  const own = leftOut.filter(({ mediaId }) => mediaId === video.source.mediaId)
  return restOf(own, durationMs).map((part) => {
    const spoken = own.length > 0 ? spokenMomentIn(speech, part) : undefined
    return {
      startMs: part.startMs === 0 || !spoken ? part.startMs : spoken.startMs,
      endMs: part.endMs === durationMs || !spoken ? part.endMs : spoken.endMs,
    }
  })
}

/** "The part between 1 and 2 minutes" is a clip as it is; nothing where somebody has to choose. */
export function clipsOfParts(
  shown: Taken[],
  { topic, some, length }: Asked,
  request: string,
  count: number,
  videos: HeardVideo[],
): Moment[] | undefined {
  const isChoice = [topic, some, length].some(Boolean) || shown.length !== count
  const isLong = shown.some(({ startMs, endMs }) => endMs - startMs > LONGEST_PART_MS)
  if (isChoice || isLong || count === 0) return undefined
  return shown.flatMap(({ mediaId, ...stretch }): Moment[] => {
    const video = videos.find(({ source }) => source.mediaId === mediaId)
    if (!video) return []
    const { source } = video
    const speech = { words: wordsIn(video), durationMs: durationOf(video) }
    const spoken = spokenMomentIn(speech, stretch)
    if (spoken) return [{ ...spoken, headline: spoken.title, source }]
    const title = titleOf(source, request)
    return [{ title, headline: '', ...stretch, score: null, topicShare: 0, source }]
  })
}
