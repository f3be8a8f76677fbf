import {
  isMentioned,
  LEAST_LEFT,
  lengthOf,
  speechIn,
  type Stretch,
  unwantedIn,
  wordsWithin,
} from '../../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import type { AskedTopic } from '../../requests/index.ts'
import { rangeOf } from '../record/taken.ts'
import type { RunFilm } from './run-film.ts'

/** What is cut out of the clips that a run changes: all of one of which too little would be left. */
export const cutsOf = ({ changed, ...film }: RunFilm, video: HeardVideo): Stretch[] =>
  (changed?.clips ?? []).flatMap(({ parts }) => {
    if (parts[0]?.mediaId !== video.source.mediaId) return []
    const clip = rangeOf(parts)
    const cuts = unwantedIn(speechIn(film, video), clip)
    const cutMs = cuts.reduce((sum, cut) => sum + lengthOf(cut), 0)
    return cutMs <= lengthOf(clip) * (1 - LEAST_LEFT) ? cuts : [clip]
  })

/** Whether words alone tell what to cut out of them */
export const isSaidInChanged = ({ changed, videos }: RunFilm, topic: AskedTopic): boolean =>
  (changed?.clips ?? []).some(({ parts }) => {
    const video = videos.find(({ source }) => source.mediaId === parts[0]?.mediaId)
    return video !== undefined && isMentioned(wordsWithin(wordsIn(video), rangeOf(parts)), topic)
  })
