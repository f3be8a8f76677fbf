import { readFileSync } from 'node:fs'

/** What a text holds that may tell something, each with how much of it there is. */
export type Clues = ReadonlyMap<string, number>

/** How much each clue tells, and what is so without any. */
export type Weights = { usual: number; clues: Record<string, number> }

const LONG_SENTENCE = 15
const LONGEST_SENTENCE = 25

const wordsIn = (sentence: string): string[] =>
  sentence
    .toLowerCase()
    .replaceAll('’', "'")
    .match(/[\p{L}\p{N}]+(?:'\p{L}+)?/gu) ?? []

/** Its words, how it begins, and whether it asks, lists and explains. */
export function cluesIn(sentence: string): [string, number][] {
  const words = wordsIn(sentence)
  return [
    ...words.map((word): [string, number] => [word, 1]),
    [`^${words[0]}`, 1],
    ['length', Math.min(words.length, LONGEST_SENTENCE) / LONG_SENTENCE],
    [',', Number(sentence.includes(','))],
    ['?', Number(sentence.endsWith('?'))],
  ]
}

export function oddsOf(clues: Clues, { usual, clues: weights }: Weights): number {
  let odds = usual
  for (const [clue, amount] of clues) odds += amount * (weights[clue] ?? 0)
  return odds
}

const learnt = new Map<string, Weights>()

export function weightsOf(name: string): Weights {
  const file = new URL(`../model/${name}.json`, import.meta.url)
  const weights = learnt.get(name) ?? (JSON.parse(readFileSync(file, 'utf8')) as Weights)
  learnt.set(name, weights)
  return weights
}
