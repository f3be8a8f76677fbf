import { REPLIES } from '../assistant/replies.ts'
import { titlesIn, USUAL_LENGTHS } from '../choosing/index.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import { isTake } from '../media/media-record.ts'
import type { Asked } from '../requests/index.ts'
import type { Brief } from './brief.ts'
import {
  clipsFor,
  type ClipWish,
  type Moment,
  SHORTEST_MS,
  type Stretch,
  type Taken,
  takenOf,
} from './clips.ts'
import { isChangeOf, keptStoriesOf, type Shown } from './kept-stories.ts'
import { clipsOfMeant } from './meant-passages.ts'
import { clipsOfParts, keptPartsOf } from './named-parts.ts'
import { scriptedTitleIn, titleOf } from './source-title.ts'

/** What is known beside the words of a brief, in the times of its videos. */
export type Circumstances = {
  /** All that was shown before. */
  taken: Taken[]
  /** What the latest results show, which a change starts from. */
  shown?: Shown
  /** Passages that may be about the topic, though they don't name it. */
  likely: Taken[]
  /** The parts of the videos that are wanted as they are. */
  parts: Taken[]
  /** Where nothing is to be taken from. */
  leftOut: Taken[]
}

/** In a summary of the usual length; longer ones have longer parts, or they would jump too often. */
const SUMMARY_PART_MS = 12_000
const LONGEST_SUMMARY_PART_MS = 60_000
/** What each part gets beside its words. */
const BREATHS_MS = 500

function editsOf(
  { outputs, request }: Brief,
  { isPauseless }: Asked,
  videos: HeardVideo[],
  leftOut: Taken[],
) {
  const edits = videos.map((video): Moment => {
    const { source } = video
    const title = titleOf(source, request)
    // The name of a file is no headline where somebody says a better one.
    const scripted = isTake(source) ? scriptedTitleIn(request) : undefined
    const headline = isPauseless ? '' : (scripted ?? titlesIn(wordsIn(video))[0] ?? title)
    const whole = { startMs: 0, endMs: source.durationMs ?? 0 }
    const [opening = whole, ...others] = keptPartsOf(leftOut, video)
    const sequels = others.map((part) => ({ source, ...part }))
    return { title, headline, ...opening, score: null, topicShare: 0, source, sequels }
  })
  if (outputs > 1) return edits.slice(0, outputs)
  const [first, ...others] = edits
  const sequels = [first!, ...others].flatMap((edit, place) => [
    ...(place > 0 ? [{ source: edit.source, startMs: edit.startMs, endMs: edit.endMs }] : []),
    ...edit.sequels!,
  ])
  return [{ ...first!, sequels }]
}

const lengthOf = ({ startMs, endMs }: Stretch): number => endMs - startMs

/** The best of each part of the videos, one after the other. */
function summaryOf(wish: ClipWish, videos: HeardVideo[]): Moment[] {
  const { some = [] } = wish
  const { bestMs, mostMs } = wish.length ?? USUAL_LENGTHS.summary
  const partMs = SUMMARY_PART_MS * Math.sqrt(Math.max(1, bestMs / USUAL_LENGTHS.summary.bestMs))
  const fitting = Math.round(bestMs / Math.min(LONGEST_SUMMARY_PART_MS, partMs))
  const count = Math.max(2, some.length + 1, fitting)
  // What has to be in it shares the time with the strongest moments.
  const countOfSome = Math.max(1, Math.floor(count / (some.length + 2)))
  const length = {
    leastMs: SHORTEST_MS,
    bestMs: bestMs / count,
    mostMs: mostMs / count - BREATHS_MS,
  }
  const order = new Map(videos.map(({ source }, place) => [source, place]))
  const parts = clipsFor({ ...wish, count, countOfSome, length, shares: [] }, videos)
  // Nobody's sentence is cut short, so a long one takes the place of a weaker part.
  while (parts.length > 1 && parts.reduce((sum, part) => sum + lengthOf(part), 0) > mostMs) {
    parts.pop()
  }
  const [opening, ...sequels] = parts.toSorted(
    (left, right) =>
      order.get(left.source)! - order.get(right.source)! || left.startMs - right.startMs,
  )
  if (!opening) return []
  const name = titleOf(opening.source, wish.request)
  const title = REPLIES.summaryTitle.replace('{name}', () => name)
  return [{ ...opening, title, sequels }]
}

/** What clips begin with: the stories that are only changed, or what comes closest to a topic. */
function givenClipsOf(
  brief: Brief,
  videos: HeardVideo[],
  asked: Asked,
  { shown, likely }: Circumstances,
): Moment[] {
  if (shown && isChangeOf(shown, brief, asked)) {
    return keptStoriesOf(shown, brief.outputs, asked, videos)
  }
  return clipsOfMeant(likely.slice(0, brief.outputs), asked, videos)
}

/** The moments of a video that answer a brief. */
export function choiceOf(
  brief: Brief,
  videos: HeardVideo[],
  asked: Asked,
  known: Circumstances,
): Moment[] {
  const { goal, outputs, request } = brief
  const { taken, parts, leftOut } = known
  if (goal === 'EDIT') return editsOf(brief, asked, videos, leftOut)
  const isOfParts = goal === 'CLIPS' && !asked.isSummary && !asked.isMore
  const clips = isOfParts ? clipsOfParts(parts, asked, request, outputs, videos) : undefined
  if (clips) return clips
  const barred = [...leftOut, ...(asked.isMore ? taken : [])]
  const wish = { ...asked, request, count: outputs, taken: barred }
  if (asked.isSummary) return summaryOf(wish, videos)
  const given = givenClipsOf(brief, videos, asked, known)
  const count = outputs - given.length
  if (count === 0) return given
  if (goal === 'TEASER') {
    return clipsFor({ ...wish, count: 1, length: wish.length ?? USUAL_LENGTHS.teaser }, videos)
  }
  const others = [...barred, ...(given.length > 0 ? [...taken, ...given.map(takenOf)] : [])]
  const chosen = clipsFor({ ...wish, count, taken: others }, videos)
  // "More about bread" wants nothing else instead.
  const isTopical = asked.isMore && asked.topic
  return [...given, ...(isTopical ? chosen.filter(({ topicShare }) => topicShare > 0) : chosen)]
}
