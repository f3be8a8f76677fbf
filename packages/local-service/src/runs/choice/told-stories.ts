import {
  beside,
  doMeet,
  doOverlap,
  isAsWanted,
  isMentioned,
  partsIn,
  type Speech,
  speechIn,
  spokenMomentIn,
  type Stretch,
  titlesShowing,
  USUAL_LENGTHS,
  wordsWithin,
} from '../../choosing/index.ts'
import { wordsIn } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { type Share, topicOf } from '../../requests/index.ts'
import type { Brief, ToldStory } from '../brief.ts'
import { type Moment, shownMsOf, storyTakenBy } from '../clips/moment.ts'
import { storyIn } from '../clips/story-in-length.ts'
import type { RunFilm } from '../film/run-film.ts'
import type { ClipWish } from './clips-of-films.ts'
import { clipsFor, likelyFor } from './new-clips.ts'

/** A story just as it was told; one that was only offered or is meant is named now. */
function asTold(speech: Speech, story: ToldStory, source: StoredMedia): Moment | undefined {
  const own = story.title ? story : spokenMomentIn(speech, story)
  if (!own) return undefined
  const { score } = own
  const parts = (story.parts ?? [own]) as [Stretch, ...Stretch[]]
  // Nobody hears what it is called after where that is left out.
  const title = story.title || titlesShowing(speech, parts)[0]!
  const [{ startMs, endMs }, ...others] = parts
  const headline = score === null ? '' : title
  const sequels = others.map((part) => ({ ...part, source, isCut: true as const }))
  const told: Moment = { title, headline, startMs, endMs, score, topicShare: 1, source }
  return { ...told, ...(story.parts && { sequels }), ...(story.isExact && { isExact: true }) }
}

/** A story as it was told, in the length that is wanted now; nothing where it is to stay out since. */
function storyAgain(
  all: RunFilm,
  story: ToldStory,
  { length, request }: ClipWish,
  { isForeseen }: Brief,
): Moment | undefined {
  const { isMeant, title, parts } = story
  // What a message means is told in full, whatever else is to stay out.
  const film = isMeant ? { ...all, barred: [], without: undefined } : all
  const video = film.videos.find(({ source }) => source.mediaId === story.mediaId)
  const told = video && asTold(speechIn(film, video), story, video.source)
  if (!told || isForeseen || parts) return told
  const isOut =
    partsIn(film.barred, video).some((part) => doOverlap(part, story)) ||
    (film.without && isMentioned(wordsWithin(wordsIn(video), story), film.without))
  if (isOut) return undefined
  // Whole stories that nobody has told yet may be too long for a clip.
  const wanted = length ?? (title ? undefined : USUAL_LENGTHS.clip)
  const isWhole = !title && shownMsOf(told) <= (wanted?.mostMs ?? 0)
  // What lies around a whole story belongs to others.
  if (!wanted || isWhole || isAsWanted(shownMsOf(told), wanted)) return told
  return storyIn(film, { ...story, name: told.title }, wanted, { request })[0]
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
    const open = left.filter(({ count }) => count > 0)
    const named = open.find((each) => topicOf(each)?.phrase === story.topics?.[0])
    const share = named ?? (story.isMeant ? open[0] : undefined)
    const isRefused = film.refused.some((part) => doMeet(part, story))
    const again =
      share && !isRefused && (story.isMeant || !isOfOther(story))
        ? storyAgain(film, story, wish, brief)
        : undefined
    if (!again) return undefined
    share!.count--
    return { ...again, topics: story.topics, isTold: true }
  })
  const staying = places.flatMap((moment) => (moment ? storyTakenBy(moment) : []))
  const open = left.filter(({ count }) => count > 0)
  const others = clipsFor(open, wish, beside(film, staying))
  return [...places.flatMap((moment) => moment ?? others.shift() ?? []), ...others]
}
