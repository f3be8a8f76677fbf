import { tellingStemsIn } from '../english/words.ts'
import type { ClipLength } from '../requests/index.ts'
import { leansOnEarlier } from './leaning.ts'
import { lengthOf, type Passage } from './passages.ts'
import type { Sentence } from './sentences.ts'

/** What it costs to be as much longer or shorter as somebody wants it to be long; below a limit, less matters more. */
const COST_OF_LENGTH = { wanted: 150, limit: 80 }
/** Whoever stops early is missed less than whoever jumps. */
const COST_OF_CUT = 30
/** Behind a cut, "he" may be somebody whom nobody has heard of. */
const COST_OF_LEANING = 26
/** "Sixty cents times two hundred" says nothing to those who haven't heard of the sixty cents. */
const COST_OF_LINK = 24
const MOST_LINKS = 2
/** "Leeks, then" and a question want what comes next. */
const COST_OF_OPEN_END = 40
const FEWEST_WORDS = 4
/** The sentence before the last one mostly leads up to it. */
const COST_OF_LEAD = 14
const WORTH_OF_NAME = 80
/** Of the sentence that tells most of what was asked for */
const WORTH_OF_TOPIC = 36
/** A story comes to its point at its end, unless somebody has said what they want of it. */
const WORTH_OF_END = { alone: 56, besideTopic: 8 }
/** Ways that differ by less are as long as each other. */
const STEP_MS = 250
/** What is heard before and after the words of each part */
const AIR_MS = 500
/** So much longer than asked, nobody takes an opening and a point for a shorter clip. */
const MOST_OVER = 1.5

/** Below a limit, nobody wants to lose more than they have to. */
export const atMost = (wanted: ClipLength): ClipLength => ({ ...wanted, bestMs: wanted.mostMs })

/** What matters in a story */
export type Point = {
  /** The sentence that its clip is named after */
  named?: Sentence
  /** How much sentences have to do with what was asked for, where more is known than their words */
  likenesses?: { startMs: number; likeness: number }[]
}

/** The sentences that are kept, up to one of them, the last first */
type Way = { at: number; ms: number; cost: number; before?: Way }

const isOpenEnd = ({ text, isOfAsker }: Sentence): boolean =>
  isOfAsker || text.endsWith('?') || text.split(' ').length < FEWEST_WORDS

/** How much each sentence tells of a topic: a word of it that few others of the story say tells most. */
function toldIn(story: Passage, likenesses: Point['likenesses'] = []): number[] {
  const meant = new Map(likenesses.map(({ startMs, likeness }) => [startMs, likeness]))
  const worthOf = (stem: string): number =>
    1 / story.filter(({ topical }) => topical.includes(stem)).length
  return story.map(
    ({ startMs, topical }) =>
      meant.get(startMs) ?? topical.reduce((sum, stem) => sum + worthOf(stem), 0),
  )
}

/** What each sentence is missed for, from 0 for the one that tells least */
function worthsIn(story: Passage, { named, likenesses }: Point): number[] {
  const shares = toldIn(story, likenesses)
  const [least, most] = [Math.min(...shares), Math.max(...shares)]
  const isTold = most > least
  return story.map((sentence, at) => {
    const ofTopic = isTold ? (shares[at]! - least) / (most - least) : 0
    const isEnd = at === story.length - 1
    return (
      WORTH_OF_TOPIC * ofTopic +
      (sentence === named ? WORTH_OF_NAME : 0) +
      (isEnd ? WORTH_OF_END[isTold ? 'besideTopic' : 'alone'] : 0)
    )
  })
}

/** What a sentence is harder to understand for where it comes right behind an earlier one */
function createCutCosts(story: Passage): (from: number, to: number) => number {
  const stems = story.map(({ text }) => [...new Set(tellingStemsIn(text))])
  const firstSaid = new Map<string, number>()
  for (const [at, own] of stems.entries())
    for (const stem of own) if (!firstSaid.has(stem)) firstSaid.set(stem, at)
  return (from, to) => {
    const links = stems[to]!.filter((stem) => {
      const at = firstSaid.get(stem)!
      return at > from && at < to
    })
    return (
      COST_OF_CUT +
      COST_OF_LINK * Math.min(MOST_LINKS, links.length) +
      (to === story.length - 1 ? COST_OF_LEAD : 0) +
      (leansOnEarlier(story[to]!.text, false) ? COST_OF_LEANING : 0) +
      (isOpenEnd(story[from]!) ? COST_OF_OPEN_END : 0)
    )
  }
}

function partsOf(story: Passage, way: Way): Passage[] {
  if (!way.before) return [[story[way.at]!]]
  const parts = partsOf(story, way.before)
  if (way.before.at === way.at - 1) parts.at(-1)!.push(story[way.at]!)
  else parts.push([story[way.at]!])
  return parts
}

/** Every way through a story that lasts no longer, from its opening on */
function waysThrough(story: Passage, worths: number[], mostMs: number): Way[] {
  const costOfCut = createCutCosts(story)
  const ways = story.map(() => new Map<number, Way>())
  ways[0]!.set(0, { at: 0, ms: lengthOf(story.slice(0, 1)), cost: 0 })
  for (const [to, next] of story.entries()) {
    let lost = 0
    for (let from = to - 1; from >= 0; from--) {
      const isNext = from === to - 1
      if (!isNext) lost += worths[from + 1]!
      const cutCost = isNext ? 0 : costOfCut(from, to) + lost
      for (const way of ways[from]!.values()) {
        const ms = way.ms + next.endMs - (isNext ? story[from]!.endMs : next.startMs - AIR_MS)
        const cost = way.cost + cutCost
        const step = Math.round(ms / STEP_MS)
        if (ms <= mostMs && cost < (ways[to]!.get(step)?.cost ?? Infinity))
          ways[to]!.set(step, { at: to, ms, cost, before: way })
      }
    }
  }
  return ways.flatMap((own) => [...own.values()])
}

/**
 * A story that is told in less time: it keeps its opening and what was asked for, and no sentence without the one
 * that it leans on. Nothing where its opening is too long already.
 */
export function shorterStoryOf(
  story: Passage,
  { bestMs, mostMs }: ClipLength,
  point: Point = {},
): Passage[] | undefined {
  const isLimit = mostMs <= bestMs
  const longestMs = Math.min(lengthOf(story) - 1, Math.max(mostMs, bestMs * MOST_OVER))
  const worths = worthsIn(story, point)
  const costOfLength = COST_OF_LENGTH[isLimit ? 'limit' : 'wanted']
  const costOf = ({ at, ms, cost }: Way): number =>
    cost +
    worths.slice(at + 1).reduce((sum, worth) => sum + worth, 0) +
    (costOfLength * Math.abs(ms - bestMs)) / bestMs
  // An opening alone tells nothing that is worth more time.
  const isTold = ({ at, ms }: Way): boolean =>
    at === story.length - 1 || (!isOpenEnd(story[at]!) && (at > 0 || ms <= mostMs))
  const [best] = waysThrough(story, worths, isLimit ? mostMs : longestMs)
    .filter(isTold)
    .map((way) => ({ way, cost: costOf(way) }))
    .toSorted((one, other) => one.cost - other.cost)
  return best && partsOf(story, best.way)
}
