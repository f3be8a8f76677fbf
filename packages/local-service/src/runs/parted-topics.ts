import { isMentioned, topicSearchIn, wordsWithin } from '../choosing/index.ts'
import { tellingStemsIn } from '../english/words.ts'
import { type HeardVideo, wordsIn } from '../media/heard-video.ts'
import {
  askedOf,
  isCountTold,
  type PlanLine,
  topicNamed,
  type WantedTopic,
  withPlanLines,
} from '../requests/index.ts'
import type { Brief } from './brief.ts'

/** More words than these are a description. */
const MOST_WORDS = 3

/** "Slugs compost": where each word has a story, and no story tells of two, they are as many topics. */
function partsOf({ phrase, like }: WantedTopic, videos: HeardVideo[]): string[] {
  const words = phrase.replace(/^(?:the|an?|my|your|our) /i, '').split(' ')
  const isList =
    !like &&
    words.length > 1 &&
    words.length <= MOST_WORDS &&
    words.every((word) => /^\p{Ll}+$/u.test(word) && tellingStemsIn(word).length === 1)
  if (!isList) return []
  const topics = words.map(topicNamed)
  const stories = topics.map((topic) =>
    topicSearchIn(videos, topic)
      .passagesBy()
      .filter(({ isSaid }) => isSaid),
  )
  const areApart = stories.every(
    (own, at) =>
      own.length > 0 &&
      own.every(({ mediaId, around }) => {
        const video = videos.find(({ source }) => source.mediaId === mediaId)!
        const said = wordsWithin(wordsIn(video), around)
        return topics.every((topic, other) => other === at || !isMentioned(said, topic))
      }),
  )
  return areApart ? words : []
}

/** A plan whose topics are told apart by its films, where words alone leave open whether they are one. */
export function withParted(brief: Brief, videos: HeardVideo[]): Brief {
  const { wanted, isSummary } = askedOf(brief.request)
  if (brief.goal !== 'CLIPS' || brief.isForeseen || isSummary) return brief
  const parted = wanted.flatMap((topic) => {
    const parts = partsOf(topic, videos)
    return parts.length > 0 ? [{ topic, parts }] : []
  })
  if (parted.length === 0) return brief
  const lines = parted.flatMap(({ topic, parts }): PlanLine[] => [
    ['Ending', topic.phrase],
    ...parts.map((part): PlanLine => ['Clips about', `1 × ${part}`]),
  ])
  const further = parted.reduce((sum, { parts }) => sum + parts.length - 1, 0)
  const outputs = isCountTold(brief.request) ? brief.outputs : brief.outputs + further
  return { ...brief, request: withPlanLines(brief.request, lines), outputs }
}
