import { readFileSync } from 'node:fs'

/** What of a sentence and its neighbours may tell that a story begins, each with how much of it there is. */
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

/** How a sentence begins tells most, and then whether it asks, lists and explains. */
function cluesIn(sentence: string): [string, number][] {
  const words = wordsIn(sentence)
  return [
    ...words.map((word): [string, number] => [word, 1]),
    [`^${words[0]}`, 1],
    ['length', Math.min(words.length, LONGEST_SENTENCE) / LONG_SENTENCE],
    [',', Number(sentence.includes(','))],
    ['?', Number(sentence.endsWith('?'))],
  ]
}

export const cluesOf = (sentences: string[], at: number): Clues =>
  new Map(
    [-1, 0, 1].flatMap((place) =>
      cluesIn(sentences[at + place] ?? '').map(([clue, amount]) => [`${place} ${clue}`, amount]),
    ),
  )

export function oddsOf(clues: Clues, { usual, clues: weights }: Weights): number {
  let odds = usual
  for (const [clue, amount] of clues) odds += amount * (weights[clue] ?? 0)
  return odds
}

let learnt: Weights | undefined

const readWeights = (): Weights =>
  JSON.parse(readFileSync(new URL('../model/openings.json', import.meta.url), 'utf8')) as Weights

/** Of each sentence of a talk, the logarithm of the odds that another story begins with it. */
export function openingsOf(sentences: string[]): number[] {
  const weights = (learnt ??= readWeights())
  return sentences.map((_, at) => oddsOf(cluesOf(sentences, at), weights))
}
