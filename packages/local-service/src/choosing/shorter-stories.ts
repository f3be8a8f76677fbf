import { createMissing } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../english/grammar.ts'
import { tellingStemsIn } from '../english/words.ts'
import type { ClipLength } from '../requests/index.ts'
import type { Sentence } from './sentences.ts'
import { needsIn } from './shorter/needs.ts'
import { tellingIn } from './shorter/telling.ts'
import { createStrangers } from './strangers.ts'

/** What it costs to be as much longer or shorter as somebody wants it to be long */
const COST_OF_LENGTH = 14
/** Of the sentence that tells most of what was asked for */
const WORTH_OF_TOPIC = 6
/** So much more may be missed of a story that keeps its last sentence. */
const WORTH_OF_ENDING = 2
/** Of each "he" whom nobody knows */
const COST_OF_STRANGER = 3
/** What is heard before and after the words of each part */
const AIR_MS = 500
/** So much longer than asked, nobody takes an opening and a point for a shorter clip. */
const MOST_OVER = 1.5
/** Nobody who wants less wants hardly anything. */
export const LEAST_LEFT = 0.6
const MOST_WAYS = 3
/** A longer story loses several sentences at a time, and each of them only once. */
const [LONG_STORY, SHARE_AT_ONCE] = [40, 0.1]

/** Below a limit, nobody wants to lose more than they have to. */
export const atMost = (wanted: ClipLength): ClipLength => ({ ...wanted, bestMs: wanted.mostMs })

/** What has to be known of a sentence to tell its story without others */
export type StorySentence = Pick<Sentence, 'text' | 'startMs' | 'endMs' | 'topical' | 'isOfAsker'>

/** What matters in a story */
export type Point = {
  /** The sentence that its clip is named after */
  named?: StorySentence
  /** Those without which nobody wants it */
  staying?: StorySentence[]
  /** How much sentences have to do with what was asked for, where more is known than their words */
  likenesses?: { startMs: number; likeness: number }[]
}

/** The sentences that are kept, by their places, and what is missed without the others */
type Way = { kept: number[]; cost: number }

/** How much each sentence tells of a topic: a word of it that few others of the story say tells most. */
function toldIn(story: StorySentence[], likenesses: Point['likenesses'] = []): number[] {
  const meant = new Map(likenesses.map(({ startMs, likeness }) => [startMs, likeness]))
  const worthOf = (stem: string): number =>
    1 / story.filter(({ topical }) => topical.includes(stem)).length
  return story.map(
    ({ startMs, topical }) =>
      meant.get(startMs) ?? topical.reduce((sum, stem) => sum + worthOf(stem), 0),
  )
}

/** What each sentence is missed for beside its story, from 0 for the one that tells least of what was asked for */
function worthsIn(story: StorySentence[], { likenesses }: Point): number[] {
  const shares = toldIn(story, likenesses)
  const [least, most] = [Math.min(...shares), Math.max(...shares)]
  return shares.map((share) =>
    most > least ? (WORTH_OF_TOPIC * (share - least)) / (most - least) : 0,
  )
}

/** A question wants what comes next. */
const isOpenEnd = ({ text, isOfAsker }: StorySentence): boolean => isOfAsker || text.endsWith('?')

export const partsShowing = <Told extends StorySentence>(story: Told[], kept: number[]): Told[][] =>
  kept.reduce<Told[][]>((parts, at, place) => {
    if (place > 0 && kept[place - 1] === at - 1) parts.at(-1)!.push(story[at]!)
    else parts.push([story[at]!])
    return parts
  }, [])

export const shownMsOf = (parts: StorySentence[][]): number =>
  parts.reduce(
    (sum, part) => sum + part.at(-1)!.endMs - part[0]!.startMs,
    (parts.length - 1) * AIR_MS,
  )

type Missed = {
  /** How much each of those that are kept is missed */
  missing: (kept: number[]) => number[]
  worths: number[]
  /** How much each lacks without each of the others */
  needs: number[][]
  strangersAmong: (kept: number[]) => number
}

function missedIn(story: StorySentence[], said: string[], point: Point): Missed {
  const missingOf = createMissing(said)
  const known = new Map<string, number[]>()
  const missing = (kept: number[]): number[] => {
    const key = kept.join()
    const told = known.get(key) ?? missingOf(kept)
    known.set(key, told)
    return told
  }
  const times = story.map(({ startMs, endMs }) => endMs - startMs)
  const telling = tellingIn(said, times, missing([...story.keys()]))
  return {
    missing,
    worths: worthsIn(story, point).map((worth, at) => worth + telling[at]!),
    needs: needsIn(said),
    strangersAmong: createStrangers(said),
  }
}

/** What those that are left lack without one more sentence, beyond what it lacked itself */
function lackWithout(kept: number[], gone: number, needs: number[][]): number {
  const left = new Set(kept)
  const lacking = kept.reduce((sum, at) => sum + needs[at]![gone]!, 0)
  return needs[gone]!.reduce((sum, need, at) => (left.has(at) ? sum : sum - need), lacking)
}

/** Ways to leave out one more sentence; what an editor would sooner do costs less. */
function waysWithout({ kept, cost }: Way, missedOf: Missed): Way[] {
  const { missing, worths, needs, strangersAmong } = missedOf
  const missed = missing(kept)
  const costs = missed.map(
    (each, place) => each + worths[kept[place]!]! + lackWithout(kept, kept[place]!, needs),
  )
  if (kept.length > LONG_STORY) {
    const count = Math.ceil(kept.length * SHARE_AT_ONCE)
    const [highest] = costs.toSorted((one, other) => one - other).slice(count)
    return [{ kept: kept.filter((_, place) => costs[place]! >= highest!), cost }]
  }
  const least = Math.min(...missed)
  const strangers = strangersAmong(kept)
  return costs.map((each, place) => {
    const left = kept.toSpliced(place, 1)
    const more = strangersAmong(left) - strangers
    return { kept: left, cost: cost + each - least + COST_OF_STRANGER * more }
  })
}

function bestOf(ways: Way[]): Way[] {
  const different = new Map<string, Way>()
  for (const way of ways) {
    const key = way.kept.join()
    if (way.cost < (different.get(key)?.cost ?? Infinity)) different.set(key, way)
  }
  return [...different.values()].toSorted((one, other) => one.cost - other.cost).slice(0, MOST_WAYS)
}

/** A story in less time, by the places of its sentences, and what is missed of it */
type Shorter = { kept: number[]; cost: number }

/** The best way to tell a story in less time that keeps these sentences; nothing where there is none */
function shorterWith(
  story: StorySentence[],
  staying: number[],
  { bestMs, mostMs }: ClipLength,
  missed: Missed,
): Shorter | undefined {
  const isLimit = mostMs <= bestMs
  const longestMs = isLimit ? mostMs : Math.max(mostMs, bestMs * MOST_OVER)
  let best: Shorter | undefined
  const keepsPoint = ({ kept }: Way): boolean => staying.every((at) => kept.includes(at))
  let ways: Way[] = [{ kept: [...story.keys()], cost: 0 }]
  while (ways.length > 0) {
    const longer = ways.filter(({ kept, cost: costOfWay }) => {
      const ms = shownMsOf(partsShowing(story, kept))
      const cost = costOfWay + (COST_OF_LENGTH * Math.abs(ms - bestMs)) / bestMs
      const last = kept.at(-1)!
      const isTold = last === story.length - 1 || !isOpenEnd(story[last]!)
      const isShorter = kept.length < story.length
      if (isShorter && isTold && ms <= longestMs && cost < (best?.cost ?? Infinity))
        best = { kept, cost }
      return kept.length > 1 && ms > bestMs * LEAST_LEFT
    })
    const shorter = longer.flatMap((way) => waysWithout(way, missed))
    ways = bestOf(shorter.filter(keepsPoint))
  }
  return best
}

/** The last sentence of a story, with those that were the first to tell what it speaks of */
function endingOf(said: string[]): number[] {
  const last = said.length - 1
  const stems = said.map(tellingStemsIn)
  const things = wordsWithTagsIn(said[last]!).filter(({ is }) => is('Noun'))
  const first = things
    .flatMap(({ text }) => tellingStemsIn(text))
    .map((stem) => stems.findIndex((each) => each.includes(stem)))
  return [...new Set([...first, last])]
}

/**
 * A story that is told in less time: what an editor would miss least goes first, and what was asked for stays, and what
 * the story leads up to where that costs little. Nothing where no sentence is short enough.
 */
export function shorterStoryOf<Told extends StorySentence>(
  story: Told[],
  length: ClipLength,
  point: Point = {},
): Told[][] | undefined {
  const said = story.map(({ text }) => text)
  const missed = missedIn(story, said, point)
  const placeOf = (sentence: StorySentence): number => story.findIndex((each) => each === sentence)
  const asked = (point.staying ?? []).map(placeOf)
  const withName = point.named ? [...asked, placeOf(point.named)] : asked
  const named = shorterWith(story, withName, length, missed)
  const staying = named ? withName : asked
  const best = named ?? (point.named && shorterWith(story, asked, length, missed))
  if (!best || best.kept.includes(story.length - 1)) return best && partsShowing(story, best.kept)
  const whole = shorterWith(story, [...staying, ...endingOf(said)], length, missed)
  const isEnding = whole !== undefined && whole.cost <= best.cost + WORTH_OF_ENDING
  return partsShowing(story, isEnding ? whole.kept : best.kept)
}
