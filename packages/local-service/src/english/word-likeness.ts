import { knownVocabulary } from '@kavrix/request-reader'

import { isSmallWord, stemOf } from './words.ts'

/** Words below are used in other sentences, and those above in the same: "trash" and "garbage". */
const RELATED = { least: 0.65, most: 0.9 }
/** Words that are used alike may still be opposites. */
const SHARE_OF_RELATED = 1 / 2

const directions = new Map<string, Float32Array | undefined>()

function readDirection(word: string): Float32Array | undefined {
  const vector = knownVocabulary().vectorOf(word)
  const length = vector && Math.hypot(...vector)
  return length ? vector.map((value) => value / length) : undefined
}

function directionOf(word: string): Float32Array | undefined {
  if (!directions.has(word)) directions.set(word, readDirection(word))
  return directions.get(word)
}

const SHORTEST_PART = 4
const parts = new Map<string, string[]>()

/** Nobody knows "hailstorm" and "earthworms", but hail, storms, earth and worms. */
function readParts(word: string): string[] {
  if (directionOf(word)) return []
  for (let at = SHORTEST_PART; at <= word.length - SHORTEST_PART; at++) {
    const halves = [word.slice(0, at), word.slice(at)]
    if (halves.every(directionOf)) return halves.map(stemOf)
  }
  return []
}

function isPartOf(one: string, other: string): boolean {
  const known = parts.get(other) ?? readParts(other)
  parts.set(other, known)
  return known.includes(stemOf(one))
}

/** How surely one word stands for the other, from 0 to 1. */
export function wordLikenessOf(one: string, other: string): number {
  if (stemOf(one) === stemOf(other) || isPartOf(one, other) || isPartOf(other, one)) return 1
  if (isSmallWord(other)) return 0
  const [left, right] = [directionOf(one), directionOf(other)]
  if (!left || !right) return 0
  const alike = left.reduce((sum, value, at) => sum + value * right[at]!, 0)
  const related = (alike - RELATED.least) / (RELATED.most - RELATED.least)
  return SHARE_OF_RELATED * Math.max(0, Math.min(1, related))
}
