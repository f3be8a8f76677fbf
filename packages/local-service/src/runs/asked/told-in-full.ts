import { isMentioned, topicSearchIn, wordsWithin } from '../../choosing/index.ts'
import { tellingStemsIn } from '../../english/words.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import {
  askedOf,
  type AskedTopic,
  type PlanLine,
  topicNamed,
  withPlanLines,
} from '../../requests/index.ts'
import type { Brief } from '../brief.ts'

/** "The piano for the school", where one story tells of both; nothing where the school is only to have the clip */
function describedBy(
  description: string,
  topic: AskedTopic,
  videos: HeardVideo[],
): string | undefined {
  const [story] = topicSearchIn(videos, topicNamed(description)).passagesBy()
  const video = videos.find(({ source }) => source.mediaId === story?.mediaId)
  const told = video ? wordsWithin(wordsIn(video), story!.around) : []
  if (!isMentioned(told, topic)) return undefined
  const said = new Set(told.flatMap(({ text }) => tellingStemsIn(text)))
  const words = description.split(' ')
  const last = words.findLastIndex((word) => tellingStemsIn(word).some((stem) => said.has(stem)))
  const full = words.slice(0, last + 1).join(' ')
  return full.length > topic.phrase.length ? full : undefined
}

/** A plan names what is wanted as fully as its film tells it. */
export function inFull(brief: Brief, videos: HeardVideo[], descriptions: string[] = []): Brief {
  const { wanted } = askedOf(brief.request)
  const lines = descriptions.flatMap((description): PlanLine[] => {
    const topic = wanted.find(({ phrase }) => description.startsWith(`${phrase} `))
    const full = topic && describedBy(description, topic, videos)
    return full ? [['In full', full]] : []
  })
  return lines.length > 0 ? { ...brief, request: withPlanLines(brief.request, lines) } : brief
}
