import { isMentioned, spokenMomentsOf } from '../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import type { StoredMedia } from '../media/media-record.ts'
import type { Sequel } from '../projects/clip-maker.ts'
import { type Asked, type AskedTopic, type ClipLength, topicsTogether } from '../requests/index.ts'
import { titleOf } from './source-title.ts'

export type Stretch = { startMs: number; endMs: number }

/** What of which video was shown before. */
export type Taken = Stretch & {
  mediaId: string
  /** Which of a run's results shows it. */
  result?: number
}

export type Moment = Stretch & {
  title: string
  /** Shown over the first seconds. */
  headline: string
  /** Nobody can judge a moment without words here. */
  score: number | null
  topicShare: number
  source: StoredMedia
  sequels?: Sequel[]
}

export const takenOf = ({ source, startMs, endMs }: Sequel): Taken => ({
  mediaId: source.mediaId,
  startMs,
  endMs,
})

export type ClipWish = Pick<Asked, 'topic' | 'shares' | 'some' | 'without'> & {
  request: string
  count: number
  /** How many are about each topic that only some are to show; one, unless it is told. */
  countOfSome?: number
  length?: ClipLength
  taken: Taken[]
}

const LONGEST_MS = 45_000
export const SHORTEST_MS = 3_000

/** Spread evenly over a video. A short video holds fewer of them than were asked for. */
function evenStretchesOf(durationMs: number, count: number, mostMs = LONGEST_MS): Stretch[] {
  const held = Math.max(1, Math.min(count, Math.floor(durationMs / SHORTEST_MS)))
  const stride = durationMs / held
  const length = Math.min(stride * 0.8, mostMs)
  return Array.from({ length: held }, (_, index) => {
    const startMs = Math.round(index * stride + (stride - length) / 2)
    return { startMs, endMs: Math.round(startMs + length) }
  })
}

const isFree = ({ startMs, endMs }: Stretch, taken: Stretch[]): boolean =>
  taken.every((range) => range.endMs <= startMs || range.startMs >= endMs)

/** Closer together, until enough of them lie beside what was shown before. */
function freeStretchesOf(durationMs: number, count: number, taken: Stretch[], mostMs?: number) {
  const closest = count + 3 * taken.length
  let free: Stretch[] = []
  for (let spread = count; spread <= closest && free.length < count; spread++) {
    const found = evenStretchesOf(durationMs, spread, mostMs).filter((each) => isFree(each, taken))
    if (found.length > free.length) free = found
  }
  return free.slice(0, count)
}

function clipsOf(video: HeardVideo, wish: ClipWish): Moment[] {
  const { source } = video
  const { count, length, request } = wish
  const taken = wish.taken.filter(({ mediaId }) => mediaId === source.mediaId)
  const speech = { words: wordsIn(video), durationMs: source.durationMs ?? 0 }
  const spoken = spokenMomentsOf(speech, count, { ...wish, taken })
  if (spoken.length > 0) {
    return spoken.map(({ title, startMs, endMs, score, topicShare }): Moment => {
      return { title, headline: title, startMs, endMs, score, topicShare, source }
    })
  }
  // Whatever else is said is unwanted, or known.
  if (spokenMomentsOf(speech, 1).length > 0) return []
  const name = titleOf(source, request)
  const stretches = freeStretchesOf(speech.durationMs, count, taken, length?.bestMs)
  return stretches.map((stretch, index): Moment => {
    const title = stretches.length > 1 ? `${name} (${index + 1})` : name
    return { title, headline: '', ...stretch, score: null, topicShare: 0, source }
  })
}

/** So many clips, about anything where there is no topic. */
type Share = { topic?: AskedTopic; count: number }

/** How many clips are about which topic, where the request leaves no doubt. */
function sharesOf({ shares = [], some = [], countOfSome = 1, topic, count }: ClipWish): Share[] {
  if (some.length > 0) {
    const own = some.map((each) => ({ topic: each, count: countOfSome }))
    const rest = count - some.length * countOfSome
    return rest > 0 ? [...own, { topic, count: rest }] : own
  }
  const told = shares.reduce((sum, share) => sum + (share.count ?? 0), 0)
  if (shares.length !== count && told !== count) return []
  return shares.map((each) => ({ topic: each, count: shares.length === count ? 1 : each.count! }))
}

/** One topic after the other, each without the others where that is possible. */
const clipsOfShares = (wish: ClipWish, shares: Share[], videos: HeardVideo[]): Moment[] =>
  shares.reduce<Moment[]>((clips, share) => {
    const taken = [...wish.taken, ...clips.map(takenOf)]
    const own = { ...wish, ...share, shares: [], some: [], taken }
    const others = shares.flatMap(({ topic }) => (topic === share.topic ? [] : (topic ?? [])))
    const without = topicsTogether([...others, ...(wish.without ? [wish.without] : [])])
    const apart = clipsFor({ ...own, without }, videos)
    const isFound =
      apart.length === share.count &&
      (share.topic === undefined || apart.every(({ topicShare }) => topicShare > 0))
    return [...clips, ...(isFound ? apart : clipsFor(own, videos))]
  }, [])

/** Shared out among the videos, or among those that speak of what was asked for. */
export function clipsFor(wish: ClipWish, videos: HeardVideo[]): Moment[] {
  const shares = sharesOf(wish)
  if (shares.length > 0) return clipsOfShares(wish, shares, videos)
  const { topic, count } = wish
  const speaking = videos.filter(
    ({ hearing }) => topic && hearing.kind === 'heard' && isMentioned(hearing.words, topic),
  )
  // Nobody who asks for a story wants a silent recording instead.
  const spoken = topic ? videos.filter((video) => wordsIn(video).length > 0) : []
  const used = [speaking, spoken, videos].find(({ length }) => length > 0) ?? []
  const clips: Moment[] = []
  for (const [index, video] of used.entries()) {
    const share = Math.ceil((count - clips.length) / (used.length - index))
    if (share > 0) clips.push(...clipsOf(video, { ...wish, count: share }))
  }
  // The best one leads; those that aren't about the topic only fill up the number.
  return clips.toSorted(
    (left, right) => right.topicShare - left.topicShare || (right.score ?? 0) - (left.score ?? 0),
  )
}
