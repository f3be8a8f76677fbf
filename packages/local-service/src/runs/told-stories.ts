import {
  beside,
  doOverlap,
  isAsWanted,
  isMentioned,
  partsIn,
  speechIn,
  spokenMomentIn,
  type Stretch,
  wordsWithin,
} from '../choosing/index.ts'
import { wordsIn } from '../media/heard-video.ts'
import { type Share, topicOf } from '../requests/index.ts'
import type { Brief, ToldStory } from './brief.ts'
import { clipsFor, type ClipWish, likelyFor } from './clips.ts'
import { storyIn } from './kept-stories.ts'
import { type Moment, shownMsOf, spokenClipOf, storyTakenBy } from './moment.ts'
import type { RunFilm } from './run-film.ts'

/** A story as it was told, in the length that is wanted now; nothing where it is to stay out since. */
function storyAgain(
  film: RunFilm,
  story: ToldStory,
  { length, request }: ClipWish,
  { isForeseen }: Brief,
): Moment | undefined {
  const video = film.videos.find(({ source }) => source.mediaId === story.mediaId)
  if (!video) return undefined
  const { title, score, parts = [story] } = story
  const { source } = video
  if (!title) {
    // It was offered, and nobody has named it yet.
    const offered = spokenMomentIn(speechIn(film, video), story)
    return offered && spokenClipOf(offered, source)
  }
  const [{ startMs, endMs }, ...others] = parts as [Stretch, ...Stretch[]]
  const headline = score === null ? '' : title
  const sequels = others.map((part) => ({ ...part, source, isCut: true as const }))
  const told: Moment = { title, headline, startMs, endMs, score, topicShare: 1, source }
  if (sequels.length > 0) told.sequels = sequels
  if (isForeseen) return told
  const isOut =
    partsIn(film.barred, video).some((part) => doOverlap(part, story)) ||
    (film.without && isMentioned(wordsWithin(wordsIn(video), story), film.without))
  if (isOut) return undefined
  if (!length || isAsWanted(shownMsOf(told), length)) return told
  return storyIn(film, { ...story, name: title }, length, { request })[0]
}

/**
 * The new clips of a plan. Whatever it has told stays, as far as it is still asked for and nobody has
 * refused it; others come in the places of those that go.
 */
export function newClipsOf(film: RunFilm, shares: Share[], wish: ClipWish, brief: Brief): Moment[] {
  const left = shares.map((share) => ({ ...share }))
  // "One of them about the passport": the one that tells of it is that one.
  const isOfOther = (story: ToldStory): boolean =>
    left.some((share) => {
      const [best] = likelyFor(share.topics, wish.likely ?? [])
      const isOwn = topicOf(share)?.phrase === story.topics?.[0]
      return !isOwn && best?.mediaId === story.mediaId && doOverlap(best, story)
    })
  const places = film.told.map((story): Moment | undefined => {
    const share = left.find((each) => each.count > 0 && topicOf(each)?.phrase === story.topics?.[0])
    const isRefused = film.refused.some(
      (part) => part.mediaId === story.mediaId && doOverlap(part, story),
    )
    const again =
      share && !isRefused && !isOfOther(story) ? storyAgain(film, story, wish, brief) : undefined
    if (!again) return undefined
    share!.count--
    return { ...again, topics: story.topics, isTold: true }
  })
  const staying = places.flatMap((moment) => (moment ? storyTakenBy(moment) : []))
  const open = left.filter(({ count }) => count > 0)
  const others = clipsFor(open, wish, beside(film, staying))
  return [...places.flatMap((moment) => moment ?? others.shift() ?? []), ...others]
}
