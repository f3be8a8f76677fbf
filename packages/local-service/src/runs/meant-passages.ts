import { isMentioned, sameStoryOf, USUAL_LENGTHS } from '../choosing/index.ts'
import type { LikelyPassage, Meanings } from '../meaning/likely-passages.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import { type Asked, askedOf, type AskedTopic } from '../requests/index.ts'
import type { Brief } from './brief.ts'
import type { Moment, Taken } from './clips.ts'

/** What is probably about the topics of a brief, told in other words. */
export type Meant = { wanted: LikelyPassage[]; unwanted: LikelyPassage[] }

export const NOTHING_MEANT: Meant = { wanted: [], unwanted: [] }

/** Below these, a passage has less to do with a topic than with others. */
const LIKELY = { first: 1, further: 1.8, unwanted: 1 }
const MOST_UNWANTED = 2
/** Of a short talk, guesses must not leave out most. */
const MOST_LEFT_OUT = 1 / 2

export const isSpokenOf = (topic: AskedTopic, videos: HeardVideo[]): boolean =>
  videos.some((video) => isMentioned(wordsIn(video), topic))

async function unwantedIn(barred: AskedTopic[], videos: HeardVideo[], meanings: Meanings) {
  const spokenMs = videos.reduce((sum, { source }) => sum + (source.durationMs ?? 0), 0)
  const found: LikelyPassage[] = []
  for (const topic of barred) {
    const passages = await meanings.passagesAbout(topic, videos, MOST_UNWANTED)
    found.push(...passages.filter(({ likeness }) => likeness >= LIKELY.unwanted))
  }
  let leftOutMs = 0
  return found.filter(({ around }) => {
    leftOutMs += around.endMs - around.startMs
    return leftOutMs <= spokenMs * MOST_LEFT_OUT
  })
}

export const isShownIn = ({ around }: LikelyPassage, taken: Taken[]): boolean =>
  taken.some(
    ({ mediaId, startMs, endMs }) =>
      mediaId === around.mediaId && startMs < around.endMs && endMs > around.startMs,
  )

/** `taken` has been shown before: who asks for more wants other stories. */
export async function meantPassagesOf(
  { goal, request, outputs }: Brief,
  videos: HeardVideo[],
  taken: Taken[],
  meanings: Meanings,
): Promise<Meant> {
  if (goal === 'EDIT') return NOTHING_MEANT
  const { topic, barred, isSummary, isMore } = askedOf(request, outputs)
  const isMissing = topic !== undefined && !isSummary && !isSpokenOf(topic, videos)
  const likely = isMissing ? await meanings.passagesAbout(topic, videos, Infinity) : []
  const wanted = likely
    .filter((passage) => !isMore || !isShownIn(passage, taken))
    .slice(0, outputs)
    .filter(({ likeness }, place) => likeness >= (place === 0 ? LIKELY.first : LIKELY.further))
  return { wanted, unwanted: await unwantedIn(barred, videos, meanings) }
}

/** A clip of each passage that may be about what was asked for. */
export const clipsOfMeant = (
  passages: Taken[],
  { length }: Asked,
  videos: HeardVideo[],
): Moment[] =>
  passages.flatMap((passage) => {
    const video = videos.find(({ source }) => source.mediaId === passage.mediaId)
    if (!video) return []
    const { source } = video
    const speech = { words: wordsIn(video), durationMs: source.durationMs ?? 0 }
    const story = sameStoryOf(speech, passage, length ?? USUAL_LENGTHS.clip)
    return story ? [{ ...story, headline: story.title, source }] : []
  })
