import { knownVocabulary, ofEachText } from '@kavrix/request-reader'

import { isSmallWord, MOST_WORDS, stemOf } from './words.ts'

/** Words below are used in other sentences, and those above in the same: "trash" and "garbage". */
const RELATED = { least: 0.65, most: 0.9 }
/** Words that are used alike may still be opposites. */
const SHARE_OF_RELATED = 1 / 2

export const directionOf = (word: string): Float32Array | undefined =>
  knownVocabulary().directionOf(word)

const SHORTEST_PART = 4

/** Nobody knows "hailstorm" and "earthworms", but hail, storms, earth and worms. */
const partsOf = ofEachText(MOST_WORDS, (word): string[] => {
  if (directionOf(word)) return []
  for (let at = SHORTEST_PART; at <= word.length - SHORTEST_PART; at++) {
    const halves = [word.slice(0, at), word.slice(at)]
    if (halves.every(directionOf)) return halves.map(stemOf)
  }
  return []
})

const isPartOf = (one: string, other: string): boolean => partsOf(other).includes(stemOf(one))

/** A plain loop: each word that is asked for is compared with all that a film says. */
function productOf(left: Float32Array, right: Float32Array): number {
  let sum = 0
  for (let at = 0; at < left.length; at++) sum += left[at]! * right[at]!
  return sum
}

/** How surely one word stands for the other, from 0 to 1. */
export function wordLikenessOf(one: string, other: string): number {
  if (stemOf(one) === stemOf(other) || isPartOf(one, other) || isPartOf(other, one)) return 1
  if (isSmallWord(other)) return 0
  const [left, right] = [directionOf(one), directionOf(other)]
  if (!left || !right) return 0
  const related = (productOf(left, right) - RELATED.least) / (RELATED.most - RELATED.least)
  return SHARE_OF_RELATED * Math.max(0, Math.min(1, related))
}
