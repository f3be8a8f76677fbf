import { kindsWanted } from '@kavrix/request-reader'

import { tellingStemsIn } from '../english/words.ts'
import { topicsTogether } from './topic-phrases.ts'
import { isClause, namesHeld } from './words/moods.ts'
import type { AskedTopic, WantedTopic } from './words/topics.ts'

/** So many clips about one thing, about any of several, or about anything where there is none. */
export type Share = {
  count: number
  topics: WantedTopic[]
  /** What they are like: "funny" */
  like?: string
}

const sumOf = (numbers: number[]): number => numbers.reduce((sum, number) => sum + number, 0)

/** Each gets one, and each further clip goes where most are missing. */
function partedInto(parts: number[], clips: number): number[] {
  const counts = parts.map(() => 1)
  const all = sumOf(parts)
  for (let given = counts.length; given < clips; given++) {
    const missing = parts.map((part, at) => (part / all) * clips - counts[at]!)
    counts[missing.indexOf(Math.max(...missing))]!++
  }
  return counts
}

/** "Action", "stuff that went wrong": any story of that kind, whether it says any of these words or not */
export const kindSoughtIn = <Topic extends AskedTopic>(topic: Topic): Topic | undefined =>
  kindsWanted(topic.phrase).length > 0
    ? { ...topic, stems: [], details: undefined, near: undefined, isKind: true }
    : undefined

/** Of tips, and of what happens to people in several stories, any is one that comes closest to it. */
function soughtIn(topic: WantedTopic, count: number): WantedTopic {
  const kind = kindSoughtIn(topic)
  if (kind) return kind
  const isHeld = namesHeld(topic.phrase)
  if (!isHeld && !(isClause(topic.phrase) && count > 1)) return topic
  // Nobody who gives a tip calls it one.
  const held = isHeld && tellingStemsIn(topic.phrase).at(-1)
  return { ...topic, stems: topic.stems.filter((stem) => stem !== held), isKind: true }
}

/** "5 clips, a mix of funny and touching": there are some of each, but "warm and tender" ones are all alike. */
function withEachKind({ count, topics, like = '' }: Share): Share[] {
  const kinds = like.split(/,? and |, | /)
  const areApart = new Set(kinds.map((kind) => kindsWanted(kind).join())).size === kinds.length
  const isOfEach = kinds.length > 1 && kinds.length <= count && areApart && kinds.every(isKind)
  if (!isOfEach) return [{ count, topics, ...(like && { like }) }]
  const counts = partedInto(
    kinds.map(() => 1),
    count,
  )
  return kinds.map((kind, at) => ({ count: counts[at]!, topics, like: kind }))
}

const isKind = (like: string): boolean => kindsWanted(like).length > 0

/**
 * What so many clips are about: whatever has a number gets so many of them, and what has none the
 * others, as in "half about his childhood, the rest about boxing" and "one of them about the dog".
 */
export function sharesOf(wanted: WantedTopic[], clips: number): Share[] {
  const counted = wanted.filter(({ count }) => count !== undefined)
  const others = wanted.filter((topic) => !counted.includes(topic))
  const open = others.filter((topic) => !topic.like)
  const like = others.flatMap((topic) => topic.like ?? []).join(' and ') || undefined
  // "One clip about the goat and the dog"
  if (counted.length > clips)
    return [{ count: clips, topics: wanted.filter((topic) => !topic.like), like }]
  const parts = counted.map(({ count = 1 }) => (count < 1 ? count * clips : count))
  const told = Math.min(clips, Math.max(counted.length, Math.round(sumOf(parts))))
  const counts = partedInto(parts, told)
  const rest = clips - told
  const listed = rest > 1 && open.length === rest ? open.map((topic) => [topic]) : [open]
  const ofCounted = counted.map((topic, at): Share => {
    const count = counts[at]!
    // Whoever names a story wants that one, however funny the others are to be.
    if (!topic.like) return { count, topics: [topic], like: count > 1 ? like : undefined }
    return { count, topics: topic.subject ? [topic.subject] : open, like: topic.like }
  })
  const ofRest = listed.map((topics): Share => ({ count: rest / listed.length, topics, like }))
  return [...ofCounted, ...(rest > 0 ? ofRest.flatMap(withEachKind) : [])].map(
    ({ count, topics, ...share }) => {
      return { ...share, count, topics: topics.map((topic) => soughtIn(topic, count)) }
    },
  )
}

/** All that the clips of a share are about; nothing where they may show anything. */
export function topicOf({ topics, like }: Share): AskedTopic | undefined {
  const topic = topicsTogether(topics)
  if (!like) return topic
  // A mood is hardly known by its name alone.
  const stories = `${like} stories`
  return topic
    ? { ...topic, like, phrase: `${stories} about ${topic.phrase}` }
    : { stems: [], like, phrase: stories, isKind: true }
}

/** Of a list, each thing may be said somewhere, and all of it nowhere, whatever it is like. */
export const topicsSought = (share: Share): AskedTopic[] =>
  share.like && share.topics.length < 2 ? [topicOf(share)!] : share.topics
