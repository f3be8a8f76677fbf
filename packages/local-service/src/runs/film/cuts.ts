import {
  isMentioned,
  LEAST_LEFT,
  lengthOf,
  sharedMsOf,
  speechIn,
  type Stretch,
  unwantedIn,
  wordsWithin,
} from '../../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import { askedOf, type AskedTopic } from '../../requests/index.ts'
import type { ShownClip } from '../record/changed-clips.ts'
import { rangeOf } from '../record/taken.ts'
import type { RunFilm } from './run-film.ts'

/** Whether something is to stay out by a request that was not to when a clip was made, nor when it was left as it is. */
export function refusesMore(
  request: string,
  { request: made, ordered = '' }: Pick<ShownClip, 'request' | 'ordered'>,
): boolean {
  const refusedBy = (each: string): string[] => {
    const { barred, places } = askedOf(each)
    return [...barred, ...places.filter(({ isOut }) => isOut)].map(({ phrase }) => phrase)
  }
  const known = [made, ordered].flatMap(refusedBy)
  return refusedBy(request).some((phrase) => !known.includes(phrase))
}

/**
 * What is cut out of the clips that a run changes: all of one of which too little would be left. What a clip shows although
 * its own request refused that already stays in it.
 */
export const cutsOf = (
  { changed, ...film }: RunFilm,
  video: HeardVideo,
  request: string,
): Stretch[] =>
  (changed?.clips ?? []).flatMap((shown) => {
    const { parts } = shown
    if (parts[0]?.mediaId !== video.source.mediaId) return []
    const clip = rangeOf(parts)
    const isShown = (cut: Stretch): boolean =>
      parts.some((part) => sharedMsOf(part, cut) > lengthOf(cut) / 2)
    const isOfMore = refusesMore(request, shown)
    const cuts = unwantedIn(speechIn(film, video), clip).filter((cut) => isOfMore || !isShown(cut))
    const cutMs = cuts.reduce((sum, cut) => sum + lengthOf(cut), 0)
    return cutMs <= lengthOf(clip) * (1 - LEAST_LEFT) ? cuts : [clip]
  })

/** Whether words alone tell what to cut out of them */
export const isSaidInChanged = ({ changed, videos }: RunFilm, topic: AskedTopic): boolean =>
  (changed?.clips ?? []).some(({ parts }) => {
    const video = videos.find(({ source }) => source.mediaId === parts[0]?.mediaId)
    return video !== undefined && isMentioned(wordsWithin(wordsIn(video), rangeOf(parts)), topic)
  })
