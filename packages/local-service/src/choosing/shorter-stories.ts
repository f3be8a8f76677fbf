import { createWorth } from '@kavrix/request-reader'

import type { ClipLength } from '../requests/index.ts'
import type { Sentence } from './sentences.ts'
import { toldStoryOf } from './shorter/told-story.ts'

/** What it costs to be as much shorter or longer as somebody wants it to be long, and as much shorter than it may be */
const [COST_OF_LENGTH, COST_OF_LESS] = [45, 6]
/** By so much of it or more, a length is simply another one. */
const FAR_OFF = 0.2
/** Of the sentence that tells most of what was asked for */
const WORTH_OF_TOPIC = 6
/** Who tells a story knows what it leads up to. */
const WORTH_OF_ENDING = 1.25
/** What it costs to leave out the answer of a question */
const COST_OF_QUESTION = 2
/** What is heard before and after the words of each part */
const AIR_MS = 500
/** So much longer than asked, nobody takes an opening and a point for a shorter clip. */
const MOST_OVER = 1.3
/** Nobody who wants less wants hardly anything. */
export const LEAST_LEFT = 0.6
/** Of a short story, these are nearly all that there are. */
const MOST_WAYS = 20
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

type WorthOf = (kept: number[]) => number

/** The sentences that are kept, by their places, and how well they tell their story */
type Way = { kept: number[]; worth: number }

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

/** "What's next, they ask me" */
const ASKED =
  /^(?:(?:and|but|so) )?(?:who|what|when|where|why|how|which)\b[^.]*, [^,.]*\b(?:ask|wonder)\p{L}*(?: \p{L}+)?\W*$/iu
/** A question wants what comes next. */
const isOpen = ({ text, isOfAsker }: StorySentence): boolean =>
  isOfAsker || text.endsWith('?') || ASKED.test(text)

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

/** How well some sentences of a story tell what somebody wants of it */
function worthIn(story: StorySentence[], point: Point): WorthOf {
  const worthOf = createWorth(toldStoryOf(story.map(({ text }) => text)))
  const wanted = worthsIn(story, point)
  const open = story.map(isOpen)
  const isUnanswered = (at: number, place: number, kept: number[]): boolean =>
    open[at]! && at < story.length - 1 && kept[place + 1] !== at + 1
  return (kept) =>
    kept.reduce((sum, at) => sum + wanted[at]!, worthOf(kept)) +
    (kept.at(-1) === story.length - 1 ? WORTH_OF_ENDING : 0) -
    (kept.some(isUnanswered) ? COST_OF_QUESTION : 0)
}

/** The best ways to leave out one more sentence, or several of a long story */
function shorterWays(ways: Way[], staying: number[], worthOf: WorthOf): Way[] {
  const different = new Map<string, Way>()
  for (const { kept } of ways)
    for (const at of kept) {
      if (staying.includes(at)) continue
      const left = kept.filter((each) => each !== at)
      const key = left.join()
      if (!different.has(key)) different.set(key, { kept: left, worth: worthOf(left) })
    }
  const best = [...different.values()].toSorted((one, other) => other.worth - one.worth)
  const [{ kept } = { kept: [] }] = ways
  if (kept.length <= LONG_STORY) return best.slice(0, MOST_WAYS)
  const least = best.slice(0, Math.ceil(kept.length * SHARE_AT_ONCE))
  const left = kept.filter((at) => least.every((way) => way.kept.includes(at)))
  return best.length > 0 ? [{ kept: left, worth: worthOf(left) }] : []
}

/** The best way to tell a story in less time that keeps these sentences; nothing where there is none */
function shorterWith(
  story: StorySentence[],
  staying: number[],
  { bestMs, mostMs }: ClipLength,
  worthOf: WorthOf,
): number[] | undefined {
  const isLimit = mostMs <= bestMs
  const longestMs = isLimit ? mostMs : Math.max(mostMs, bestMs * MOST_OVER)
  const costOfLength = isLimit ? COST_OF_LESS : COST_OF_LENGTH
  const whole = [...story.keys()]
  let best: Way | undefined
  let ways: Way[] = [{ kept: whole, worth: worthOf(whole) }]
  while (ways.length > 0) {
    const longer = ways.filter(({ kept, worth: worthOfWay }) => {
      const ms = shownMsOf(partsShowing(story, kept))
      const worth = worthOfWay - costOfLength * Math.min(FAR_OFF, Math.abs(ms - bestMs) / bestMs)
      const last = kept.at(-1)!
      const isTold = last === story.length - 1 || !isOpen(story[last]!)
      const isShorter = kept.length < story.length
      if (isShorter && isTold && ms <= longestMs && worth > (best?.worth ?? -Infinity))
        best = { kept, worth }
      return kept.length > 1 && ms > bestMs * LEAST_LEFT
    })
    ways = shorterWays(longer, staying, worthOf)
  }
  return best?.kept
}

/**
 * A story that is told in less time: of all that fits, what an editor would sooner leave of it, and what was asked for
 * stays. Nothing where no sentence is short enough.
 */
export function shorterStoryOf<Told extends StorySentence>(
  story: Told[],
  length: ClipLength,
  point: Point = {},
): Told[][] | undefined {
  const worthOf = worthIn(story, point)
  // Whoever wants to hear a question wants its answer, too.
  const placesOf = (sentence: StorySentence): number[] => {
    const at = story.indexOf(sentence as Told)
    return isOpen(sentence) && at < story.length - 1 ? [at, at + 1] : [at]
  }
  const asked = (point.staying ?? []).flatMap(placesOf)
  const named =
    point.named && shorterWith(story, [...asked, ...placesOf(point.named)], length, worthOf)
  const best = named ?? shorterWith(story, asked, length, worthOf)
  return best && partsShowing(story, best)
}
