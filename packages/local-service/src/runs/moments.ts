import { REPLIES } from '../assistant/replies.ts'
import {
  askedOf,
  type AskedTopic,
  type ClipLength,
  isMentioned,
  spokenMomentsOf,
  titlesIn,
  USUAL_LENGTHS,
} from '../choosing/index.ts'
import { isTake, type StoredMedia } from '../media/media-record.ts'
import type { Sequel } from '../projects/clip-maker.ts'
import type { Brief } from './brief.ts'
import { type HeardVideo, wordsIn } from './heard-video.ts'
import { tidyVideoOf } from './tidying.ts'

export type Moment = {
  title: string
  /** Shown over the first seconds. */
  headline: string
  startMs: number
  endMs: number
  /** Nobody can judge a moment without words here. */
  score: number | null
  topicShare: number
  source: StoredMedia
  sequels?: Sequel[]
}

type Asked = { topic?: AskedTopic; length?: ClipLength }
type Stretch = Pick<Moment, 'startMs' | 'endMs'>

const LONGEST_MS = 45_000
const SHORTEST_MS = 3_000
const SUMMARY_PART_MS = 12_000
/** What each part gets beside its words. */
const BREATHS_MS = 500
const TITLE_WORDS = 10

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

/** The script below a request opens with its hook. */
function scriptedTitleIn(request: string): string | undefined {
  const [firstLine = '', script] = request.split('\n')
  const words = script?.split(/(?<=[.!?…])\s/)[0]?.match(/\S+/g)
  if (!words || !firstLine.trimEnd().endsWith(':')) return undefined
  const title = words
    .slice(0, TITLE_WORDS)
    .join(' ')
    .replace(/[.,;:]$/, '')
  return words.length > TITLE_WORDS ? `${title}…` : title
}

/** A take's file name says nothing. */
export const titleOf = (source: StoredMedia, request: string): string =>
  isTake(source)
    ? (scriptedTitleIn(request) ?? REPLIES.untitledTake)
    : (source.name ?? source.fileName.replace(/\.\w+$/, ''))

function clipsOf(video: HeardVideo, count: number, asked: Asked, request: string) {
  const { source } = video
  const durationMs = source.durationMs ?? 0
  const spoken = spokenMomentsOf({ words: wordsIn(video), durationMs }, count, asked)
  if (spoken.length > 0) {
    return spoken.map(({ title, startMs, endMs, score, topicShare }): Moment => {
      return { title, headline: title, startMs, endMs, score, topicShare, source }
    })
  }
  const name = titleOf(source, request)
  const stretches = evenStretchesOf(durationMs, count, asked.length?.bestMs)
  return stretches.map((stretch, index): Moment => {
    const title = stretches.length > 1 ? `${name} (${index + 1})` : name
    return { title, headline: '', ...stretch, score: null, topicShare: 0, source }
  })
}

/** Shared out among the videos, or among those that speak of what was asked for. */
function sharedClipsOf({ outputs, request }: Brief, videos: HeardVideo[], asked: Asked): Moment[] {
  const speaking = videos.filter(
    ({ hearing }) =>
      asked.topic && hearing.kind === 'heard' && isMentioned(hearing.words, asked.topic),
  )
  const used = speaking.length > 0 ? speaking : videos
  const clips: Moment[] = []
  for (const [index, video] of used.entries()) {
    const share = Math.ceil((outputs - clips.length) / (used.length - index))
    if (share > 0) clips.push(...clipsOf(video, share, asked, request))
  }
  // The best one leads; those that aren't about the topic only fill up the number.
  return clips.toSorted(
    (left, right) => right.topicShare - left.topicShare || (right.score ?? 0) - (left.score ?? 0),
  )
}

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
function summaryOf(brief: Brief, videos: HeardVideo[], asked: Asked): Moment[] {
  const { bestMs, mostMs } = asked.length ?? USUAL_LENGTHS.summary
  const outputs = Math.max(2, Math.round(bestMs / SUMMARY_PART_MS))
  const length = {
    leastMs: SHORTEST_MS,
    bestMs: bestMs / outputs,
    mostMs: mostMs / outputs - BREATHS_MS,
  }
  const order = new Map(videos.map(({ source }, place) => [source, place]))
  const parts = sharedClipsOf({ ...brief, outputs }, videos, { ...asked, length })
  // Nobody's sentence is cut short, so a long one takes the place of a weaker part.
  while (parts.length > 1 && parts.reduce((sum, part) => sum + lengthOf(part), 0) > mostMs) {
    parts.pop()
  }
  const [opening, ...sequels] = parts.toSorted(
    (left, right) =>
      order.get(left.source)! - order.get(right.source)! || left.startMs - right.startMs,
  )
  const name = titleOf(opening!.source, brief.request)
  const title = REPLIES.summaryTitle.replace('{name}', () => name)
  return [{ ...opening!, title, sequels }]
}

function choiceFor(brief: Brief, videos: HeardVideo[]): Moment[] {
  const { topic, length, isSummary } = askedOf(brief.request)
  if (brief.goal === 'EDIT') return editsOf(brief, videos)
  if (isSummary) return summaryOf(brief, videos, { topic, length })
  const usual = brief.goal === 'TEASER' ? USUAL_LENGTHS.teaser : undefined
  const outputs = brief.goal === 'TEASER' ? 1 : brief.outputs
  return sharedClipsOf({ ...brief, outputs }, videos, { topic, length: length ?? usual })
}

/** What becomes a result each. */
export function momentsFor(brief: Brief, videos: HeardVideo[]): Moment[] {
  const asked = askedOf(brief.request)
  if (!asked.isPauseless && !asked.isRetakeless) return choiceFor(brief, videos)
  const tidy = videos.map((video) => tidyVideoOf(video, asked))
  const choice = choiceFor(
    brief,
    tidy.map(({ video }) => video),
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
