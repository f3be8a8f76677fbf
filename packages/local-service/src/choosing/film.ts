import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import type { AskedTopic, ClipLength } from '../requests/index.ts'
import { sentencesIn, type Speech } from './sentences.ts'

export type Stretch = { startMs: number; endMs: number }

/** A stretch of one of several videos. */
export type Part = Stretch & { mediaId: string }

/** What may be taken of videos: whoever chooses gets their words from here, and nothing barred. */
export type Film = {
  videos: HeardVideo[]
  /** These parts are to stay out, or others show them. */
  barred: Part[]
  /** Nobody is to speak of it. */
  without?: AskedTopic
}

export const lengthOf = ({ startMs, endMs }: Stretch): number => endMs - startMs

export const lengthOfAll = (stretches: Stretch[]): number =>
  stretches.reduce((sum, each) => sum + lengthOf(each), 0)

export const asLongAs = (stretch: Stretch): ClipLength => ({
  leastMs: 0,
  bestMs: lengthOf(stretch),
  mostMs: Infinity,
})

export const sharedMsOf = (one: Stretch, other: Stretch): number =>
  Math.max(0, Math.min(one.endMs, other.endMs) - Math.max(one.startMs, other.startMs))

export const doOverlap = (one: Stretch, other: Stretch): boolean => sharedMsOf(one, other) > 0

/** Shorter rests between two parts are none. */
const SHORTEST_REST_MS = 500

/** What these stretches leave of a video. */
export function restOf(stretches: Stretch[], durationMs: number): Stretch[] {
  const rest: Stretch[] = []
  const inOrder = stretches.toSorted((left, right) => left.startMs - right.startMs)
  let startMs = 0
  for (const stretch of [...inOrder, { startMs: durationMs, endMs: durationMs }]) {
    const endMs = stretch.startMs
    if (endMs - startMs >= SHORTEST_REST_MS) rest.push({ startMs, endMs })
    startMs = Math.max(startMs, stretch.endMs)
  }
  return rest
}

export const partsIn = (parts: Part[], { source }: HeardVideo): Part[] =>
  parts.filter(({ mediaId }) => mediaId === source.mediaId)

export const speechIn = ({ barred, without }: Film, video: HeardVideo): Speech => ({
  words: wordsIn(video),
  durationMs: video.source.durationMs ?? 0,
  taken: partsIn(barred, video),
  without,
})

/** What is left once these parts are shown. */
export const beside = <Taken extends Film>(film: Taken, parts: Part[]): Taken => ({
  ...film,
  barred: [...film.barred, ...parts],
})

/** Those that may be shown, with most of what belongs to them. */
export function openPassagesOf<Passage extends Part & { around: Stretch }>(
  film: Film,
  passages: Passage[],
): Passage[] {
  const barred = film.videos.flatMap((video) =>
    sentencesIn(speechIn(film, video)).flatMap((sentence) =>
      sentence.barred ? { ...sentence, mediaId: video.source.mediaId } : [],
    ),
  )
  return passages.filter((passage) => {
    const own = barred.filter(({ mediaId }) => mediaId === passage.mediaId)
    const hidden = own.filter((sentence) => doOverlap(sentence, passage.around))
    const hiddenMs = lengthOfAll(hidden)
    return (
      !hidden.some((sentence) => doOverlap(sentence, passage)) &&
      hiddenMs < lengthOf(passage.around) / 2
    )
  })
}
