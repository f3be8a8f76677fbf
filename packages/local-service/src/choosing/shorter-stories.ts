import { openingsOf } from '@kavrix/meaning'

import type { ClipLength } from '../requests/index.ts'
import { leansOnEarlier } from './leaning.ts'
import { lengthOf, type Passage } from './passages.ts'
import type { Sentence } from './sentences.ts'

/** What it costs to be as much longer or shorter as somebody wants it to be long */
const COST_OF_LENGTH = 150
const COST_OF_CUT = 14
/** Behind a cut, "he" may be somebody whom nobody has heard of. */
const COST_OF_LEANING = 14
/** The sentence before the point mostly leads up to it. */
const COST_OF_LEAD = 4
const COST_OF_INTEREST = 2
/** It sounds like another story, by the logarithm of the odds that it is one; from so much on it is noticed. */
const COST_OF_JUMP = 3
const LEAST_JUMP = -2
/** "Leeks, then" and a question want what comes next. */
const COST_OF_OPEN_END = 40
const FEWEST_WORDS = 4
const WORTH_OF_HEART = 30
/** Ways that differ by less are as long as each other. */
const STEP_MS = 250
/** What is heard before and after the words of each part */
const AIR_MS = 500
/** So much longer than asked, nobody takes an opening and a point for a shorter clip. */
const MOST_OVER = 1.5

/** Below a limit, nobody wants to lose more than they have to. */
export const atMost = (wanted: ClipLength): ClipLength => ({ ...wanted, bestMs: wanted.mostMs })

/** The sentences that are kept, up to one of them, the last first */
type Way = { at: number; ms: number; cost: number; before?: Way }

const isOpenEnd = ({ text }: Sentence): boolean =>
  text.endsWith('?') || text.split(' ').length < FEWEST_WORDS

/** What is lost where a sentence comes right behind an earlier one that it doesn't follow */
function costOfCut(story: Passage, from: number, to: number, heart?: Sentence): number {
  const [before, next] = [story[from]!, story[to]!]
  const gone = story.slice(from + 1, to)
  const [, jump = 0] = openingsOf([before.text, next.text, story[to + 1]?.text ?? ''])
  return (
    COST_OF_CUT +
    COST_OF_JUMP * Math.max(0, jump - LEAST_JUMP) +
    COST_OF_INTEREST * gone.reduce((sum, { interest }) => sum + interest, 0) +
    (leansOnEarlier(next.text, false) ? COST_OF_LEANING : 0) +
    (to === story.length - 1 ? COST_OF_LEAD : 0) +
    (isOpenEnd(before) ? COST_OF_OPEN_END : 0) +
    (heart && gone.includes(heart) ? WORTH_OF_HEART : 0)
  )
}

function partsOf(story: Passage, way: Way): Passage[] {
  if (!way.before) return [[story[way.at]!]]
  const parts = partsOf(story, way.before)
  if (way.before.at === way.at - 1) parts.at(-1)!.push(story[way.at]!)
  else parts.push([story[way.at]!])
  return parts
}

/**
 * A story that is told in less time: it keeps its opening and its point, and of what is between as much as
 * fits, in few cuts. Nothing where these two are too long already.
 */
export function shorterStoryOf(
  story: Passage,
  { bestMs, mostMs }: ClipLength,
  heart?: Sentence,
): Passage[] | undefined {
  const longestMs = Math.min(lengthOf(story) - 1, Math.max(mostMs, bestMs * MOST_OVER))
  const isLimit = mostMs <= bestMs
  const capMs = isLimit ? mostMs : longestMs
  const ways = story.map(() => new Map<number, Way>())
  ways[0]!.set(0, { at: 0, ms: lengthOf(story.slice(0, 1)), cost: 0 })
  for (const [to, next] of story.entries()) {
    for (const [from, before] of story.slice(0, to).entries()) {
      const isNext = from === to - 1
      const cutCost = isNext ? 0 : costOfCut(story, from, to, heart)
      for (const way of ways[from]!.values()) {
        const ms = way.ms + next.endMs - (isNext ? before.endMs : next.startMs - AIR_MS)
        const cost = way.cost + cutCost
        const step = Math.round(ms / STEP_MS)
        if (ms <= capMs && cost < (ways[to]!.get(step)?.cost ?? Infinity))
          ways[to]!.set(step, { at: to, ms, cost, before: way })
      }
    }
  }
  const costOf = ({ ms, cost }: Way): number =>
    cost + (COST_OF_LENGTH * Math.abs(ms - bestMs)) / bestMs
  const [best] = [...ways.at(-1)!.values()].toSorted((one, other) => costOf(one) - costOf(other))
  return best && partsOf(story, best)
}
