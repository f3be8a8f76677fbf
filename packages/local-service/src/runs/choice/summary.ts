import { REPLIES } from '../../assistant/replies.ts'
import { beside, restOf, USUAL_LENGTHS } from '../../choosing/index.ts'
import { type Asked, type ClipLength, sharesOf, type WantedTopic } from '../../requests/index.ts'
import { titleOf } from '../asked/source-title.ts'
import { type Moment, shownMsOf, storyTakenBy } from '../clips/moment.ts'
import { SHORTEST_MS } from '../clips/silent-moments.ts'
import type { RunFilm } from '../film/run-film.ts'
import type { NextPart } from '../record/taken.ts'
import { type ClipWish, videosFor } from './clips-of-films.ts'
import { clipsFor } from './new-clips.ts'

/** In a summary of the usual length; longer ones have longer parts, or they would jump too often. */
const SUMMARY_PART_MS = 12_000
const LONGEST_SUMMARY_PART_MS = 60_000
/** What each part gets beside its words. */
const BREATHS_MS = 500

/** What is best in each part of a film: a story is told from its beginning to its end. */
function spreadOver(film: RunFilm, count: number, wish: ClipWish): Moment[] {
  const ofAny = (number: number) => [{ count: number, topics: [] }]
  const [video] = film.videos
  const { durationMs } = video!.source
  if (film.videos.length > 1 || !durationMs) return clipsFor(ofAny(count), wish, film)
  const { mediaId } = video!.source
  const partMs = durationMs / count
  const found = Array.from({ length: count }, (_, at) => {
    const part = { startMs: at * partMs, endMs: (at + 1) * partMs }
    const others = restOf([part], durationMs).map((rest) => ({ ...rest, mediaId }))
    return clipsFor(ofAny(1), wish, beside(film, others))
  }).flat()
  const free = beside(film, found.map(storyTakenBy))
  return found.length < count
    ? [...found, ...clipsFor(ofAny(count - found.length), wish, free)]
    : found
}

/** How many parts a summary has, and how long each may be */
function partsWithin(
  { bestMs, mostMs }: ClipLength,
  wanted: WantedTopic[],
  film: RunFilm,
  most: number,
) {
  const within = wanted.filter(({ count }) => count)
  const topic = wanted.find(({ count }) => !count)
  const partMs = SUMMARY_PART_MS * Math.sqrt(Math.max(1, bestMs / USUAL_LENGTHS.summary.bestMs))
  const fitting = Math.round(bestMs / Math.min(LONGEST_SUMMARY_PART_MS, partMs))
  const videoCount = videosFor(topic, film).length
  const count = Math.min(most, Math.max(2, within.length + videoCount, fitting))
  return {
    count,
    // What has to be in it shares the time with the strongest moments, of which each video has one.
    ofEach: Math.max(1, Math.floor(count / (within.length + Math.max(2, videoCount)))),
    length: {
      leastMs: Math.max(SHORTEST_MS, bestMs / count / 2),
      bestMs: bestMs / count,
      // Two sentences that are too short alone still make a part.
      mostMs: Math.max(mostMs / count - BREATHS_MS, 2 * SHORTEST_MS + BREATHS_MS),
    },
  }
}

/** Nobody's sentence is cut short, so a long one takes the place of a weaker part, but of no video. */
function fittingIn(mostMs: number, all: Moment[]): Moment[] {
  const parts = [...all]
  const isSpare = ({ source }: Moment) => parts.filter((part) => part.source === source).length > 1
  while (parts.some(isSpare) && parts.reduce((sum, part) => sum + shownMsOf(part), 0) > mostMs) {
    parts.splice(parts.findLastIndex(isSpare), 1)
  }
  return parts
}

/** All parts as one clip, in the order of their films */
function inOne(parts: Moment[], { videos }: RunFilm, request: string): Moment[] {
  const order = new Map(videos.map(({ source }, place) => [source, place]))
  const [opening, ...others] = parts.toSorted(
    (left, right) =>
      order.get(left.source)! - order.get(right.source)! || left.startMs - right.startMs,
  )
  if (!opening) return []
  const name = titleOf(opening.source, request)
  const title = REPLIES.summaryTitle.replace('{name}', () => name)
  const behind = others.flatMap(({ source, startMs, endMs, sequels = [] }): NextPart[] => [
    { source, startMs, endMs, isJoint: true },
    ...sequels,
  ])
  return [{ ...opening, title, sequels: [...(opening.sequels ?? []), ...behind] }]
}

/** The best of each part of the videos, one after the other. */
export function summaryOf(film: RunFilm, asked: Asked, wish: ClipWish, most = Infinity): Moment[] {
  const { wanted } = asked
  const whole = wish.length ?? USUAL_LENGTHS.summary
  const { count, ofEach, length } = partsWithin(whole, wanted, film, most)
  const own = { ...wish, length }
  const shares = sharesOf(
    wanted.map((each) => (each.count ? { ...each, count: ofEach } : each)),
    count,
  )
  const parts = wanted.length > 0 ? clipsFor(shares, own, film) : spreadOver(film, count, own)
  // Of what is told in fewer places, there is time for more.
  if (parts.length > 0 && parts.length < count) return summaryOf(film, asked, wish, parts.length)
  return inOne(fittingIn(whole.mostMs, parts), film, wish.request)
}
