import type { ClipLength } from '../requests/index.ts'
import type { Sentence } from './sentences.ts'
import { isAsking } from './stories.ts'

/** Whole sentences that follow one another. */
export type Passage = Sentence[]

type Candidate = { passage: Passage; worth: number }

const LONGEST_MS = 180_000
const SHORTEST_MS = 3_000
/** Nobody who wants a minute is served with a goodbye. */
const LEAST_SHARE = 1 / 2
const MOST_SENTENCES = 100
/** So much that one more passage is always better than better ones. */
const WORTH_OF_ONE = 100_000
const WORTH_OF_TOPIC = 200
const WORTH_OF_INTEREST = 40
const WORTH_OF_LENGTH = 60
const MOST_OFF_LENGTH = 5
/** A clip may hold more than its own story, rather than be shorter than somebody wants it. */
const WORTH_OF_ENOUGH = 400
/** A clip begins where its story begins, and ends where that ends: so much for each. */
const WORTH_OF_EDGE = 100
/** What begins within a clip is another story: so much for each, up to some. */
const COST_OF_FURTHER_STORY = 100
const MOST_FURTHER_STORIES = 3
/** Whoever hears a question wants the answer too: only one that is all there is stands alone. */
const COST_OF_OPEN_QUESTION = 1_000
/** Of answers without their questions, one that stands by itself comes first. */
const COST_OF_LEANING = 150
/** What follows an unwanted sentence mostly goes on about it, unless it names the topic. */
const COST_OF_UNWANTED_CONTEXT = 100

const isTopical = ({ topical }: Sentence): boolean => topical.length > 0

export const lengthOf = (passage: Passage): number => passage.at(-1)!.endMs - passage[0]!.startMs

/** How much viewers like what is told, whichever of its sentences tells it. */
export const interestIn = (passage: Passage): number =>
  passage.reduce((sum, { interest }) => sum + interest, 0) / passage.length

/** A clip tells one story, from its beginning to its end; a film's goodbye belongs to no topic. */
function worthOfStory(passage: Passage): number {
  const further = passage.slice(1).filter(({ opening }) => opening > 0).length
  const ending = passage.at(-1)!
  const isGoodbye = ending.isLast && !isTopical(ending) && passage.some(isTopical)
  return (
    WORTH_OF_EDGE * (passage[0]!.opening + (isGoodbye ? 0 : ending.closing)) -
    COST_OF_FURTHER_STORY * Math.min(MOST_FURTHER_STORIES, further)
  )
}

const isQuestion = ({ text }: Sentence): boolean => text.endsWith('?')

/** After the last sentence of all, there is no answer to miss. */
const isOpenQuestion = (sentence: Sentence): boolean =>
  (isQuestion(sentence) || isAsking(sentence)) && !sentence.isLast

/** Where much longer clips are welcome too, being longer is better than breaking off. */
function offLengthOf(lengthMs: number, { leastMs, bestMs, mostMs }: ClipLength): number {
  const overMs = lengthMs - bestMs
  if (overMs > 0) return Math.min(overMs / bestMs, overMs / Math.max(0, mostMs - bestMs) / 2)
  return (Math.max(0, leastMs - lengthMs) * 2 - overMs) / bestMs
}

function worthOf(passage: Passage, topicSize: number, wanted: ClipLength): number {
  const [opening] = passage
  const lengthMs = lengthOf(passage)
  // Words of the topic that are far apart are about something else.
  const held = Math.max(...passage.map(({ topical }) => topical.length)) / topicSize
  return (
    WORTH_OF_ONE +
    WORTH_OF_TOPIC * held +
    WORTH_OF_INTEREST * interestIn(passage) +
    worthOfStory(passage) -
    (opening!.isLeaning ? COST_OF_LEANING : 0) -
    (isOpenQuestion(passage.at(-1)!) ? COST_OF_OPEN_QUESTION : 0) -
    WORTH_OF_LENGTH * Math.min(MOST_OFF_LENGTH, offLengthOf(lengthMs, wanted)) +
    WORTH_OF_ENOUGH * Math.min(1, lengthMs / wanted.leastMs)
  )
}

const topicSizeOf = (sentences: Sentence[]): number =>
  Math.max(1, new Set(sentences.flatMap(({ topical }) => topical)).size)

/** Whether a sentence goes on about what is to stay out. */
function isInUnwantedContext(sentences: Sentence[], place: number): boolean {
  if (isTopical(sentences[place]!)) return false
  const first = sentences.findLastIndex(({ opening }, at) => opening > 0 && at <= place)
  return sentences.slice(first, place).some(({ barred }) => barred === 'unwanted')
}

/**
 * The best passage that goes on from this one at either end, as far as its length and what is barred
 * allow. One as long as asked goes before any shorter one.
 */
export function bestPassageAround(
  sentences: Sentence[],
  { first, last }: { first: number; last: number },
  wanted: ClipLength,
): Passage {
  const topicSize = topicSizeOf(sentences)
  const isLong = (passage: Passage): boolean => lengthOf(passage) >= wanted.leastMs
  let best: Candidate = { passage: sentences.slice(first, last + 1), worth: -Infinity }
  for (let start = first; start >= 0 && !sentences[start]!.barred; start--) {
    for (let end = last; end < sentences.length && !sentences[end]!.barred; end++) {
      const passage = sentences.slice(start, end + 1)
      if (lengthOf(passage) > wanted.mostMs) break
      if (start < first && isInUnwantedContext(sentences, start)) continue
      const worth = worthOf(passage, topicSize, wanted)
      const isLonger = Number(isLong(passage)) - Number(isLong(best.passage))
      if (isLonger > 0 || (isLonger === 0 && worth > best.worth)) best = { passage, worth }
    }
    if (sentences[last]!.endMs - sentences[start]!.startMs > wanted.mostMs) break
  }
  return best.passage
}

/**
 * A sentence that alone is longer than asked still counts: none is cut. So does the first one of an
 * answer, where only who asks names the topic.
 */
function longestOf(passage: Passage, { mostMs }: ClipLength): number {
  const questions = passage.slice(0, -1)
  const isAnswer = questions.some(isTopical) && questions.every(isOpenQuestion)
  return passage.length === 1 || isAnswer ? LONGEST_MS : mostMs
}

function candidatesFrom(
  following: Sentence[],
  topicSize: number,
  wanted: ClipLength,
  shortestMs: number,
): Candidate[] {
  const candidates: Candidate[] = []
  for (let size = 1; size <= following.length; size++) {
    const passage = following.slice(0, size)
    if (passage.at(-1)!.barred) break
    const lengthMs = lengthOf(passage)
    if (lengthMs > longestOf(passage, wanted)) break
    if (lengthMs < shortestMs) continue
    candidates.push({ passage, worth: worthOf(passage, topicSize, wanted) })
  }
  return candidates
}

/** The first passage of a plan, and the plan for what follows it. */
type Plan = { worth: number; passage?: Passage; rest?: Plan }

const NOTHING: Plan = { worth: 0 }

const passagesIn = ({ passage, rest }: Plan): Passage[] =>
  passage ? [passage, ...passagesIn(rest!)] : []

/** The best passages of which none overlaps another, in their order; fewer if there is no more. */
export function bestPassagesOf(
  sentences: Sentence[],
  count: number,
  wanted: ClipLength,
  shortestMs = Math.max(SHORTEST_MS, wanted.leastMs * LEAST_SHARE),
): Passage[] {
  const topicSize = topicSizeOf(sentences)
  const candidates = sentences.map((_, start) => {
    const following = sentences.slice(start, start + MOST_SENTENCES)
    const found = candidatesFrom(following, topicSize, wanted, shortestMs)
    if (!isInUnwantedContext(sentences, start)) return found
    return found.map((each) => ({ ...each, worth: each.worth - COST_OF_UNWANTED_CONTEXT }))
  })
  // The best plan from each sentence on, with one passage more in every round.
  let plans: Plan[] = Array.from({ length: sentences.length + 1 }, () => NOTHING)
  for (let round = 0; round < count; round++) {
    const next = [...plans]
    for (let start = sentences.length - 1; start >= 0; start--) {
      let best = next[start + 1]!
      for (const { passage, worth } of candidates[start]!) {
        const rest = plans[start + passage.length]!
        if (worth + rest.worth >= best.worth) best = { worth: worth + rest.worth, passage, rest }
      }
      next[start] = best
    }
    plans = next
  }
  return passagesIn(plans[0]!)
}
