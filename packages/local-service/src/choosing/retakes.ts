import { isSmallWord, stemOf, wordsIn } from '../english/words.ts'
import type { SpokenWord } from '../media/speech.ts'
import { foundOnce } from '../requests/kept.ts'
import { inDigits } from '../requests/words/numbers.ts'
import { asideIn, isRemark } from './asides.ts'
import { leadsOn } from './clause-words.ts'

/** What is said between two breaths, or up to an aside. */
type Run = { words: SpokenWord[]; stems: string[]; isRemark: boolean }

/** Sentences end here too, for whoever speaks without a pause. */
const BREATH_MS = 300
/** Who starts over stops first; who says something twice on purpose goes on. */
const STOP_MS = 800
/** After so long a stop nearly the same words are the same sentence. */
const LONG_STOP_MS = 2_000
const FEWEST_WORDS = 3
const MOST_WORDS = 200
/** Nobody goes back further than this. */
const MOST_RUNS = 12
/** Share of the words that may have changed. */
const MOST_CHANGED = { soon: 0.1, late: 0.2 }
const COSTS = { small: 0.5, alike: 0.25, missing: 1, other: 1.5 }
const ALIKE = 0.6

/** Between two films everybody has stopped. */
const pauseBetween = (before: SpokenWord, next: SpokenWord): number =>
  before.film === next.film ? next.start - before.end : Infinity

const THOUSANDS_SIGN = /(?<=\d),(?=\d{3}\b)/g

/** "2,000" is heard as often as "two thousand". */
export function soundsOf(words: SpokenWord[]): string[] {
  const text = inDigits(words.map((word) => word.text).join(' '))
    .replaceAll(THOUSANDS_SIGN, '')
    .replaceAll(/(?<=\b\d+) 100\b/g, '00')
    .replaceAll(/(?<=\b\d+) thousand\b/g, '000')
  return wordsIn(text).map(stemOf)
}

const runOf = (words: SpokenWord[]): Run => ({
  words,
  stems: soundsOf(words),
  isRemark: isRemark(words),
})

function runsOf(words: SpokenWord[]): Run[] {
  const runs: SpokenWord[][] = []
  for (const word of words) {
    const last = runs.at(-1)?.at(-1)
    const goesOn = last && pauseBetween(last, word) < BREATH_MS && !/[.?!]$/.test(last.text)
    if (goesOn) runs.at(-1)!.push(word)
    else runs.push([word])
  }
  return runs.flatMap((run) => {
    const aside = asideIn(run)
    return aside ? [runOf(run.slice(0, aside)), runOf(run.slice(aside))] : [runOf(run)]
  })
}

/** The least sum of costs that turns `said` into `other`, or into its beginning. */
function changeOf<Unit>(
  said: ArrayLike<Unit>,
  other: ArrayLike<Unit>,
  costOf: (from?: Unit, to?: Unit) => number,
  isBeginning: boolean,
): number {
  let row = [0]
  for (let to = 0; to < other.length; to++) row.push(row[to]! + costOf(undefined, other[to]))
  for (let from = 0; from < said.length; from++) {
    const next = [row[0]! + costOf(said[from])]
    for (let to = 0; to < other.length; to++) {
      const changed = row[to]! + costOf(said[from], other[to])
      const left = row[to + 1]! + costOf(said[from])
      next.push(Math.min(changed, left, next[to]! + costOf(undefined, other[to])))
    }
    row = next
  }
  return isBeginning ? Math.min(...row) : row.at(-1)!
}

/** One word is often heard in two ways. */
export function soundAlike(left: string, right: string): boolean {
  const change = changeOf(left, right, (from, to) => (from === to ? 0 : 1), false)
  return 1 - change / Math.max(left.length, right.length) >= ALIKE
}

function costOfWord(from?: string, to?: string): number {
  if (from === to) return 0
  if ([from, to].every((word) => word === undefined || isSmallWord(word))) return COSTS.small
  if (from === undefined || to === undefined) return COSTS.missing
  return soundAlike(from, to) ? COSTS.alike : COSTS.other
}

/** Whether someone who has said the one begins again with the other. */
function isSaidAgain(said: string[], following: string[], stopMs: number): boolean {
  if (said.length < FEWEST_WORDS || said.length > MOST_WORDS) return false
  const again = following.slice(0, said.length + FEWEST_WORDS)
  const changed = (count: number): number => changeOf(said.slice(0, count), again, costOfWord, true)
  const share = stopMs < LONG_STOP_MS ? MOST_CHANGED.soon : MOST_CHANGED.late
  return changed(FEWEST_WORDS) <= COSTS.small && changed(said.length) <= share * said.length + 0.1
}

const stopBetween = (before: Run, next: Run): number =>
  pauseBetween(before.words.at(-1)!, next.words[0]!)

/** How many of the first runs are said again by those behind them. */
function spoiltRunsOf(runs: Run[]): number {
  const said: string[] = []
  for (let count = 1; count < Math.min(runs.length, MOST_RUNS); count++) {
    const last = runs[count - 1]!
    if (!last.isRemark) said.push(...last.stems)
    const stopMs = stopBetween(last, runs[count]!)
    const isStopped = stopMs >= STOP_MS || last.isRemark || leadsOn(last.words.at(-1)!.text)
    const following = runs.slice(count, count + MOST_RUNS).flatMap(({ stems }) => stems)
    if (isStopped && !runs[0]!.isRemark && isSaidAgain(said, following, stopMs)) return count
  }
  return 0
}

/** A further try that was given up: the one before it was whole. */
function isGivenUp(whole: Run, next: Run | undefined): boolean {
  if (!next || next.stems.length + 1 >= whole.stems.length) return false
  const stopMs = stopBetween(whole, next)
  return (
    stopMs >= STOP_MS &&
    leadsOn(next.words.at(-1)!.text) &&
    isSaidAgain(next.stems, whole.stems, stopMs)
  )
}

function lastTakesOf(words: SpokenWord[]): { words: SpokenWord[]; count: number } {
  let kept: Run[] = []
  let count = 0
  for (const run of runsOf(words).toReversed()) {
    const isFollowed = !isGivenUp(run, kept[0])
    const runs = [run, ...kept.slice(isFollowed ? 0 : 1)]
    const spoilt = spoiltRunsOf(runs)
    kept = runs.slice(spoilt)
    count += (isFollowed ? 0 : 1) + (spoilt > 0 ? 1 : 0)
  }
  return { words: kept.flatMap((run) => run.words), count }
}

/**
 * Of what is said again, the last whole time; `count` tells how many takes are left out. In an hour of
 * talk they take a second to find, and every plan asks for them several times.
 */
export const withoutRetakes = foundOnce(lastTakesOf)
