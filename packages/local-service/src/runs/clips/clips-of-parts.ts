import {
  doOverlap,
  type Film,
  isMentioned,
  lengthOf,
  type Part,
  partsIn,
  restOf,
  sameStoryOf,
  speechIn,
  spokenMomentIn,
  type Stretch,
  wordsWithin,
} from '../../choosing/index.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import { type Moment, spokenClipOf } from './moment.ts'
import { silentMomentsOf } from './silent-moments.ts'

/** What may be shown of a stretch of a video, or of all of it. */
export function openPartsOf(
  { barred }: Film,
  video: HeardVideo,
  stretch: Stretch = { startMs: 0, endMs: video.source.durationMs ?? 0 },
): Stretch[] {
  const own = partsIn(barred, video).filter((part) => doOverlap(part, stretch))
  const { startMs, endMs } = stretch
  return own.length > 0 ? restOf([{ startMs: 0, endMs: startMs }, ...own], endMs) : [stretch]
}

function clipOfPart(film: Film, video: HeardVideo, part: Stretch, request: string): Moment[] {
  const { source } = video
  const speech = speechIn(film, video)
  const { without } = film
  if (without && isMentioned(wordsWithin(speech.words, part), without)) {
    const asLong = { leastMs: 0, bestMs: lengthOf(part), mostMs: Infinity }
    const story = sameStoryOf(speech, part, asLong)
    return story ? [spokenClipOf(story, source)] : []
  }
  const open = openPartsOf(film, video, part)
  const [opening, ...others] = open
  if (!opening) return []
  const sequels = others.map((each) => ({ source, ...each }))
  const [spoken] = open.flatMap((each) => spokenMomentIn(speech, each) ?? [])
  if (spoken) return [{ ...spokenClipOf(spoken, source), ...opening, sequels }]
  return silentMomentsOf(source, [opening], request).map((moment) => ({ ...moment, sequels }))
}

export const clipsOfParts = (film: Film & { named: Part[] }, request: string): Moment[] =>
  film.named.flatMap(({ mediaId, ...part }) => {
    const video = film.videos.find(({ source }) => source.mediaId === mediaId)
    return video ? clipOfPart(film, video, part, request) : []
  })
