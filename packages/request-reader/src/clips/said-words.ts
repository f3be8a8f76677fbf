import { stemOf } from '../messages/echoes.ts'
import { ofEachText } from '../read-once.ts'
import { tokensIn } from '../tokens.ts'
import { knownVocabulary } from '../vocabulary.ts'
import { isThere, type KnownStory } from './known-story.ts'

/** The stories of a few long films */
const MOST_KEPT = 1_000

/** The words of a text that tell what it is about */
export type SaidWords = {
  /** With how often each is said */
  stems: Map<string, number>
  directions: Float32Array[]
}

const stemsIn = (text: string): string[] =>
  tokensIn(text).flatMap((token) => stemOf(token.text) ?? [])

/** What a story was asked for: the training knows it only of clips that are there. */
export const topicOf = (story: KnownStory): Set<string> =>
  new Set(stemsIn((isThere(story) && story.topic) || ''))

/** Where a word lies among all others, as far as it tells a topic: words used alike lie in the same direction. */
export const directionOf = (word: string): Float32Array | undefined =>
  stemOf(word) === undefined ? undefined : knownVocabulary().directionOf(word)

export const saidWordsIn = ofEachText(MOST_KEPT, (text): SaidWords => {
  const words = new Set(tokensIn(text).map((token) => token.text.toLowerCase()))
  const stems = new Map<string, number>()
  for (const stem of stemsIn(text)) stems.set(stem, (stems.get(stem) ?? 0) + 1)
  return { stems, directions: [...words].flatMap((word) => directionOf(word) ?? []) }
})

/** How much of a phrase each story says: what the fewest of them say counts most. */
export function sharesSaid(phrase: string, said: SaidWords[]): number[] {
  const weights = [...new Set(stemsIn(phrase))].map((stem) => {
    const saying = said.filter(({ stems }) => stems.has(stem)).length
    return { stem, weight: 1 / Math.max(1, saying) }
  })
  const whole = weights.reduce((sum, { weight }) => sum + weight, 0)
  return said.map(({ stems }) =>
    weights.reduce((sum, { stem, weight }) => sum + (stems.has(stem) ? weight / whole : 0), 0),
  )
}

/** How much alike a word is used and the one of a text that is nearest to it; 0 where either tells no topic. */
export function likenessTo({ directions }: SaidWords, word: Float32Array | undefined): number {
  if (!word || directions.length === 0) return 0
  let highest = -1
  for (const direction of directions) {
    let product = 0
    for (let at = 0; at < word.length; at++) product += word[at]! * direction[at]!
    highest = Math.max(highest, product)
  }
  return highest
}
