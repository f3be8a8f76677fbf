import { sentencesOf } from '@kavrix/speech/sentences'

import type { SpokenWord } from '../media/speech.ts'
import { foundOnceOfAll } from '../requests/kept.ts'
import { isRemark } from './asides.ts'
import { withoutRetakes } from './retakes.ts'
import {
  beginAlike,
  type Sentence,
  sentenceOf,
  type Shared,
  sharedSentencesOf,
} from './shared-sentences.ts'

/** A sentence, and the place of the film in the course of which it is shown. */
type Said = Sentence & { place: number }

/** Fewer words in a row are said in many films. */
const FEWEST_TRIPLES = 4
/** What only one of two takes holds beside what both say is hardly missed. */
const MOST_BESIDE = { words: 4, share: 1 / 10 }
/** Whoever has lost the thread may speak of something else until the film ends. */
const MOST_CHATTER = 30

const lengthOf = (said: Said[]): number => said.reduce((sum, { words }) => sum + words.length, 0)

/** Two takes of the same: what comes before the sentences that both say, and what behind them. */
type Takes = {
  shared: Shared[]
  before: { old: Said[]; anew: Said[] }
  after: { old: Said[]; anew: Said[] }
  /** The new one is broken off where the old one goes on. */
  isGivenUp: boolean
  /** How many words are little beside those that are said again */
  most: number
}

/** What breaks a sentence off that is whole in another take, or else the one behind it */
function breakOf({ brokenBy }: Said, other: Said, next: Said | undefined): string | undefined {
  const own = brokenBy === other.brokenBy ? undefined : brokenBy
  return own || next?.brokenBy || own
}

/** Nothing where two films only have a greeting or a motto in common. */
function takesOf(said: Said[], take: Said[]): Takes | undefined {
  const shared = sharedSentencesOf(said, take)
  const [first, last] = [shared[0], shared.at(-1)]
  if (!first || !last) return undefined
  const before = { old: said.slice(0, first.old), anew: take.slice(0, first.anew) }
  const after = { old: said.slice(last.old + 1), anew: take.slice(last.anew + 1) }
  const [lastOld, lastAnew] = [said[last.old]!, take[last.anew]!]
  const oldBreak = breakOf(lastOld, lastAnew, after.old[0])
  if (oldBreak && after.anew.length > 0 && lengthOf(after.old) <= MOST_CHATTER) after.old = []
  const isGivenUp =
    after.old.length > 0 &&
    breakOf(lastAnew, lastOld, after.anew[0]) !== undefined &&
    lengthOf(after.anew) <= MOST_CHATTER
  // Whoever stops within a sentence begins it again in the next film.
  const isResumed = oldBreak !== undefined && after.old.length === 0
  const triples = shared.reduce((sum, each) => sum + each.triples, 0)
  if (triples < FEWEST_TRIPLES && !isResumed) return undefined

  const again = lengthOf(take.filter((_, at) => shared.some(({ anew }) => anew === at)))
  const most = Math.max(MOST_BESIDE.words, again * MOST_BESIDE.share)
  const areBoth = (one: Said[], other: Said[], longer: number): boolean =>
    Math.min(lengthOf(one), lengthOf(other)) > longer
  const isApart =
    areBoth(before.old, before.anew, Math.max(most, again)) ||
    (!isGivenUp && areBoth(after.old, after.anew, Math.max(most, again))) ||
    areBoth(before.anew, after.old, 2 * most)
  return isApart ? undefined : { shared, before, after, isGivenUp, most }
}

/** What is left of a take that was given up: nothing where it began anew, else its whole sentences. */
function wholeOf(said: Said[], take: Said[], { shared }: Takes): Said[] {
  const [first, last] = [shared[0]!, shared.at(-1)!]
  const isFromStart = said[first.old - 1]?.place !== said[first.old]!.place
  const isWhole = take[last.anew]!.brokenBy === undefined
  return isFromStart ? [] : take.slice(0, isWhole ? last.anew + 1 : last.anew)
}

/** What two takes hold at the same place, where they differ. */
function joined(old: Said[], anew: Said[], most: number): Said[] {
  if (anew.length === 0 || lengthOf(old) <= most) return anew.length > 0 ? anew : old
  return lengthOf(anew) <= most ? old : [...old, ...anew]
}

/** The new take in the place of what it says again, with what only the old one holds. */
function mergedOf(said: Said[], take: Said[], { shared, before, after, most }: Takes): Said[] {
  const isTold = ({ words }: Said): boolean => !isRemark(words)
  const sentences = shared.flatMap(({ old, anew }, at) => {
    const previous = shared[at - 1]
    if (!previous) return take[anew]!
    const left = said.slice(previous.old + 1, old).filter(isTold)
    const between = take.slice(previous.anew + 1, anew)
    // At the same place it is mostly the same in other words.
    const isSaidAnew = lengthOf(left) <= 2 * lengthOf(between)
    const inner = isSaidAnew ? between : joined(left, between, most)
    return anew === previous.anew ? inner : [...inner, take[anew]!]
  })
  const isBegunAgain =
    lengthOf(after.old) <= MOST_CHATTER && beginAlike(after.old[0], after.anew[0])
  return [
    ...joined(before.old, before.anew.filter(isTold), most),
    ...sentences,
    ...joined(isBegunAgain ? [] : after.old, after.anew, most),
  ]
}

/** What is left so far, and how many takes it left out. */
type Kept = { said: Said[]; count: number }

/**
 * What is left with a further take: what it says again comes in the place of what was there, also where
 * only a sentence was filmed anew.
 */
function withTake({ said, count }: Kept, take: Said[]): Kept {
  const takes = takesOf(said, take)
  if (!takes) return { said: [...said, ...take], count }
  if (takes.isGivenUp) {
    const whole = wholeOf(said, take, takes)
    return whole.length > 0 ? withTake({ said, count }, whole) : { said, count: count + 1 }
  }
  const merged = mergedOf(said, take, takes)
  const spoilt = said.filter((each) => !merged.includes(each))
  // They are shown film by film.
  const placed = merged.reduceRight<Said[]>(
    (next, each) => [{ ...each, place: Math.min(each.place, next[0]?.place ?? Infinity) }, ...next],
    [],
  )
  return { said: placed, count: count + new Set(spoilt.map(({ place }) => place)).size }
}

/** What is left of each film, and how many takes are left out. */
type LastTakes = { takes: SpokenWord[][]; count: number }

function lastTakesOf(talks: SpokenWord[][]): LastTakes {
  const own = talks.map(withoutRetakes)
  const { said, count } = own
    .map(({ words }, place) => sentencesOf(words).map((each) => ({ ...sentenceOf(each), place })))
    .reduce<Kept>(withTake, { said: [], count: own.reduce((sum, each) => sum + each.count, 0) })
  const takes = talks.map((_, place) =>
    said.filter((each) => each.place === place).flatMap(({ words }) => words),
  )
  return { takes, count }
}

/** Of what several films say again, the last whole time, told by the film in the course of which it comes. */
export const lastTakesIn = foundOnceOfAll(lastTakesOf)
