import { isMentioned, isPieceOfFilm, topicSearchIn, wordsWithin } from '../../choosing/index.ts'
import { type Word, wordsWithTagsIn } from '../../english/grammar.ts'
import { tellingStemsIn } from '../../english/words.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import {
  askedOf,
  EACH_SPEAKER,
  isCountTold,
  type PlanLine,
  topicNamed,
  type WantedTopic,
  withPlanLines,
} from '../../requests/index.ts'
import type { Brief } from '../brief.ts'
import { speakersIn } from './speakers.ts'

/** More words than these are a description. */
const MOST_WORDS = 3

/** What may be several topics: "slugs compost", "the goose and the priest with the mask" */
function listIn(phrase: string): string[] {
  const things = phrase.split(/,? (?:and|n|&) /)
  if (things.length > 1)
    return things.every((each) => tellingStemsIn(each).length > 0) ? things : []
  const words = wordsWithTagsIn(phrase.replace(/^(?:the|an?|my|your|our) /i, ''))
  // "Going deaf" and "the snail story" are one thing.
  const isThing = ({ text, is }: Word): boolean =>
    /^\p{Ll}+$/u.test(text) &&
    is('Noun') &&
    !isPieceOfFilm(text) &&
    tellingStemsIn(text).length === 1
  const isList = words.length > 1 && words.length <= MOST_WORDS && words.every(isThing)
  return isList ? words.map(({ text }) => text) : []
}

/** Where each thing of a list has a story, and no story tells of two, they are as many topics. */
function partsOf({ phrase, like }: WantedTopic, videos: HeardVideo[]): string[] {
  const things = like ? [] : listIn(phrase)
  if (things.length === 0) return []
  const topics = things.map(topicNamed)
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
  return areApart ? things : []
}

/**
 * Who each speaker is, in their order. Of as many names as there are speakers, those that nobody says of
 * themselves are those of the others: the groom only calls himself the husband.
 */
function speakersFor(wanted: WantedTopic[], videos: HeardVideo[]): Map<string, string[]> {
  const speakers = speakersIn(videos)
  const names = wanted.map(({ phrase }) => phrase)
  if (names.includes(EACH_SPEAKER)) return new Map([[EACH_SPEAKER, speakers]])
  if (speakers.length < 2) return new Map()
  const isOf = (name: string) => (speaker: string) => speaker.toLowerCase() === name.toLowerCase()
  const others = names.filter((name) => !speakers.some(isOf(name)))
  const unnamed = speakers.filter((speaker) => !names.some(isOf(speaker)))
  const areSpeakers = names.length === speakers.length && others.length < names.length / 2
  return new Map(areSpeakers ? others.map((name, at) => [name, [unnamed[at]!]]) : [])
}

/** A plan whose topics are told apart by its films, where words alone leave open whether they are one. */
export function withParted(brief: Brief, videos: HeardVideo[]): Brief {
  const { wanted, isSummary } = askedOf(brief.request)
  if (brief.goal !== 'CLIPS' || brief.isForeseen || isSummary) return brief
  const speakers = speakersFor(wanted, videos)
  const parted = wanted.flatMap((topic) => {
    const parts = speakers.get(topic.phrase) ?? partsOf(topic, videos)
    return parts.length > 0 ? [{ topic, parts }] : []
  })
  // A film in which nobody says who they are is told by one.
  if (speakers.get(EACH_SPEAKER)?.length === 0)
    return { ...brief, request: withPlanLines(brief.request, [['Ending', EACH_SPEAKER]]) }
  if (parted.length === 0) return brief
  const lines = parted.flatMap(({ topic, parts }): PlanLine[] => [
    ['Ending', topic.phrase],
    ...parts.map((part): PlanLine => ['Clips about', `1 × ${part}`]),
  ])
  const further = parted.reduce((sum, { parts }) => sum + parts.length - 1, 0)
  const isTold = isCountTold(brief.request)
  const outputs = speakers.has(EACH_SPEAKER)
    ? wanted.length + further
    : brief.outputs + (isTold ? 0 : further)
  return { ...brief, request: withPlanLines(brief.request, lines), outputs }
}
