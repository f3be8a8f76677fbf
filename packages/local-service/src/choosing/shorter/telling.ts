import { wordsIn } from '../../english/words.ts'
import { TELLING_WEIGHTS, WEIGHT_OF_TELLING, weighed } from './weights.ts'

/** "She said, my husband drowned in 1962" */
const SPOKEN = /\b(?:said|says|say|asked|asks|wrote|whispered|told)\b[^.]*,/i
/** "One night", "At the opening" */
const HAPPENING = /^(?:one|once|on|in|at|after|last|when|then)\b/i

/** What tells how much of its story a sentence tells */
export type TellingSigns = Record<keyof typeof TELLING_WEIGHTS, number>

/** `missing` tells how much an editor would miss each of them. */
export function tellingSignsIn(said: string[], missing: number[]): TellingSigns[] {
  const least = Math.min(...missing)
  return said.map((text, at) => ({
    any: 1,
    words: wordsIn(text).length / 10,
    isOpening: Number(at === 0),
    place: at / Math.max(1, said.length - 1),
    missed: missing[at]! - least,
    isSpoken: Number(SPOKEN.test(text)),
    isAsking: Number(text.includes('?')),
    isHappening: Number(HAPPENING.test(text)),
  }))
}

const sumOf = (values: number[]): number => values.reduce((sum, value) => sum + value, 0)

/** How much more or less each sentence tells of its story than others do in its time */
export function tellingIn(said: string[], times: number[], missing: number[]): number[] {
  const told = tellingSignsIn(said, missing).map((signs) => weighed(signs, TELLING_WEIGHTS))
  const perMs = sumOf(told) / sumOf(times)
  return told.map((each, at) => WEIGHT_OF_TELLING * (each - perMs * times[at]!))
}
