import { REPLIES } from '../assistant/replies.ts'
import { titlesIn, USUAL_LENGTHS } from '../choosing/index.ts'
import { isTake } from '../media/media-record.ts'
import { type Asked, askedOf } from '../requests/index.ts'
import type { Brief } from './brief.ts'
import {
  clipsFor,
  type ClipWish,
  type Moment,
  SHORTEST_MS,
  type Stretch,
  type Taken,
} from './clips.ts'
import { type HeardVideo, wordsIn } from './heard-video.ts'
import { isChangeOf, keptStoriesOf, rangeOf, type Shown } from './kept-stories.ts'
import { clipsOfParts, keptPartsOf, type NamedParts, namedPartsIn } from './named-parts.ts'
import { scriptedTitleIn, titleOf } from './source-title.ts'
import { tidyVideoOf } from './tidying.ts'

/** In a summary of the usual length; longer ones have longer parts, or they would jump too often. */
const SUMMARY_PART_MS = 12_000
const LONGEST_SUMMARY_PART_MS = 60_000
/** What each part gets beside its words. */
const BREATHS_MS = 500

function editsOf(
  { outputs, request }: Brief,
  { isPauseless }: Asked,
  videos: HeardVideo[],
  named: NamedParts,
) {
  const edits = videos.map((video): Moment => {
    const { source } = video
    const title = titleOf(source, request)
    // The name of a file is no headline where somebody says a better one.
    const scripted = isTake(source) ? scriptedTitleIn(request) : undefined
    const headline = isPauseless ? '' : (scripted ?? titlesIn(wordsIn(video))[0] ?? title)
    const whole = { startMs: 0, endMs: source.durationMs ?? 0 }
    const [opening = whole, ...others] = keptPartsOf(named, video)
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

/** What is known beside the words of a brief. */
type Known = { taken: Taken[]; shown?: Shown; named: NamedParts }

function choiceFor(
  brief: Brief,
  videos: HeardVideo[],
  asked: Asked,
  { taken, shown, named }: Known,
): Moment[] {
  const { goal, outputs, request } = brief
  if (goal === 'EDIT') return editsOf(brief, asked, videos, named)
  const isOfParts = goal === 'CLIPS' && !asked.isSummary && !asked.isMore
  const parts = isOfParts ? clipsOfParts(named, asked, request, outputs, videos) : undefined
  if (parts) return parts
  const free = [...named.leftOut, ...(asked.isMore ? taken : [])]
  const wish = { ...asked, request, count: outputs, taken: free }
  if (asked.isSummary) return summaryOf(wish, videos)
  const kept =
    shown && isChangeOf(shown, brief, asked) ? keptStoriesOf(shown, outputs, asked, videos) : []
  const count = outputs - kept.length
  if (count === 0) return kept
  const known = [...wish.taken, ...(kept.length > 0 ? taken : [])]
  if (goal === 'CLIPS') {
    const clips = clipsFor({ ...wish, count, taken: known }, videos)
    // "More about bread" wants nothing else instead.
    const isTopical = asked.isMore && asked.topic
    return [...kept, ...(isTopical ? clips.filter(({ topicShare }) => topicShare > 0) : clips)]
  }
  return clipsFor({ ...wish, count: 1, length: wish.length ?? USUAL_LENGTHS.teaser }, videos)
}

/**
 * What becomes a result each. A change starts from the moments that were shown, and who asks for
 * more gets nothing that is taken.
 */
export function momentsFor(
  brief: Brief,
  videos: HeardVideo[],
  taken: Taken[] = [],
  shown?: Shown,
): Moment[] {
  const asked = askedOf(brief.request, brief.outputs)
  const named = namedPartsIn(asked.places, videos)
  if (!asked.isPauseless && !asked.isRetakeless) {
    return choiceFor(brief, videos, asked, { taken, shown, named })
  }
  const tidy = videos.map((video) => tidyVideoOf(video, asked))
  const tidied = (parts: Taken[]): Taken[] =>
    tidy.flatMap(({ video, stretchesOf }) =>
      parts.filter(({ mediaId }) => mediaId === video.source.mediaId).flatMap(stretchesOf),
    )
  const asOne = (parts: Taken[]): Taken[] => {
    const all = tidied(parts)
    return all.length > 0 ? [rangeOf(all)] : []
  }
  const results = shown?.results.map((parts) => asOne([rangeOf(parts)]))
  const tidyParts = {
    shown: named.shown.flatMap((part) => asOne([part])),
    leftOut: tidied(named.leftOut),
  }
  const choice = choiceFor(
    brief,
    tidy.map(({ video }) => video),
    asked,
    { taken: tidied(taken), shown: shown && { ...shown, results: results! }, named: tidyParts },
  )
  return choice.map((moment) => {
    const { source, startMs, endMs, sequels = [] } = moment
    const [opening, ...others] = [{ source, startMs, endMs }, ...sequels].flatMap((part) =>
      tidy
        .filter(({ video }) => video.source === part.source)
        .flatMap(({ partsOf }) => partsOf(part)),
    )
    return { ...moment, ...opening, sequels: others }
  })
}
