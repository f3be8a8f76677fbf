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
import { scriptedTitleIn, titleOf } from './source-title.ts'
import { tidyVideoOf } from './tidying.ts'

const SUMMARY_PART_MS = 12_000
/** What each part gets beside its words. */
const BREATHS_MS = 500

function editsOf({ outputs, request }: Brief, videos: HeardVideo[]): Moment[] {
  const sources = videos.map(({ source }) => source)
  const { isPauseless } = askedOf(request)
  const edits = videos.slice(0, outputs).map((video): Moment => {
    const { source } = video
    const title = titleOf(source, request)
    // The name of a file is no headline where somebody says a better one.
    const scripted = isTake(source) ? scriptedTitleIn(request) : undefined
    const headline = isPauseless ? '' : (scripted ?? titlesIn(wordsIn(video))[0] ?? title)
    const whole = { startMs: 0, endMs: source.durationMs ?? 0 }
    return { title, headline, ...whole, score: null, topicShare: 0, source }
  })
  if (outputs > 1) return edits
  const sequels = sources.slice(1).map((source) => {
    return { source, startMs: 0, endMs: source.durationMs ?? 0 }
  })
  return [{ ...edits[0]!, sequels }]
}

const lengthOf = ({ startMs, endMs }: Stretch): number => endMs - startMs

/** The best of each part of the videos, one after the other. */
function summaryOf(wish: ClipWish, videos: HeardVideo[]): Moment[] {
  const { some = [] } = wish
  const { bestMs, mostMs } = wish.length ?? USUAL_LENGTHS.summary
  const count = Math.max(2, some.length + 1, Math.round(bestMs / SUMMARY_PART_MS))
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

function choiceFor(brief: Brief, videos: HeardVideo[], asked: Asked, taken: Taken[]): Moment[] {
  const { goal, outputs, request } = brief
  if (goal === 'EDIT') return editsOf(brief, videos)
  const wish = { ...asked, request, count: outputs, taken: asked.isMore ? taken : [] }
  if (asked.isSummary) return summaryOf(wish, videos)
  if (goal === 'CLIPS') {
    const clips = clipsFor(wish, videos)
    // "More about bread" wants nothing else instead.
    return asked.isMore && asked.topic ? clips.filter(({ topicShare }) => topicShare > 0) : clips
  }
  return clipsFor({ ...wish, count: 1, length: wish.length ?? USUAL_LENGTHS.teaser }, videos)
}

/** What becomes a result each; who asks for more gets nothing that is taken. */
export function momentsFor(brief: Brief, videos: HeardVideo[], taken: Taken[] = []): Moment[] {
  const asked = askedOf(brief.request, brief.outputs)
  if (!asked.isPauseless && !asked.isRetakeless) return choiceFor(brief, videos, asked, taken)
  const tidy = videos.map((video) => tidyVideoOf(video, asked))
  const choice = choiceFor(
    brief,
    tidy.map(({ video }) => video),
    asked,
    tidy.flatMap(({ video, stretchesOf }) =>
      taken.filter(({ mediaId }) => mediaId === video.source.mediaId).flatMap(stretchesOf),
    ),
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
