import type { Understanding } from '@kavrix/request-reader'

import { isSmallWord, stemOf, wordsIn } from '../english/words.ts'
import type { GrammarReading } from './grammar-reading.ts'
import { looksIn } from './looks.ts'
import type { AskedTopic } from './topics.ts'

/** "Start with the wasps" and "don't cut the joke" want more than these to be seen. */
const ARRANGING = /\b(?:start|begin|open|end|finish|first|last|cut|keep|call|at|order)\b/i
/** "He'll be over the moon" */
const TOLD = /^(?:he|she|it|they|you|we|i)(?:'ll| will| can| would)\b/i

/** Whether a wish that the grammar does not know is one, and not a topic in other words. */
export function isBeyond(wish: string, { passages }: Understanding): boolean {
  if (TOLD.test(wish)) return false
  const stems = wordsIn(wish).map(stemOf)
  const isTopic = passages.some(
    ({ part, text }) =>
      part !== 'count' && wordsIn(text).some((word) => stems.includes(stemOf(word))),
  )
  return !isTopic || ARRANGING.test(wish)
}

/** "Don't cut the joke" */
const SPARING = /^(?:don't|do not|never|without) /i

/** Nobody can promise that something stays where the best is chosen; it is no topic for that. */
export const isSpared = ({ stems }: AskedTopic, beyond: string[]): boolean =>
  beyond.some(
    (wish) => SPARING.test(wish) && wordsIn(wish).some((word) => stems.includes(stemOf(word))),
  )

/** "No talking", "not comic", "nobody should look stupid" */
const REFUSAL =
  /(?<=^|[,.;:!?(–-]\s*|\b(?:and|but|so)\s+|\bno \p{L}+ )(?:no|not|nothing|nobody)\s+(?!(?:one|more|less|longer|shorter|over|above|under|only|just|sure|too (?:many|long|short|much)|long|need|rush|hurry|problem|worries|idea|matter|thanks?|offence|video|for|to|in|on|as|from|because|yet|all|even)\b)(?:(?!\b(?:no|not)\b)[\p{L}'’ -]){3,40}/giu

/** What is refused that neither a topic nor anything else of the reading tells. */
export function otherRefusalsIn(
  text: string,
  { passages }: Understanding,
  { beyond, isGranted, captionLooks, tastes }: GrammarReading,
): string[] {
  if (isGranted) return []
  const isTold = (refusal: string, start: number): boolean =>
    passages.some(
      (passage) =>
        passage.start < start + refusal.length && passage.start + passage.text.length > start,
    ) ||
    looksIn(refusal).aspect !== undefined ||
    [...beyond, ...captionLooks, ...tastes].some((wish) =>
      wordsIn(wish).some((word) => !isSmallWord(word.toLowerCase()) && refusal.includes(word)),
    )
  return [...text.matchAll(REFUSAL)].flatMap(({ 0: refusal, index }) =>
    isTold(refusal, index) ? [] : refusal.trim(),
  )
}

const MOOD =
  /\b(?:funn(?:y|ier|iest)|hilarious|emotional|touching|moving|inspir(?:ing|ational)|motivational|serious|sad(?:dest)?|happ(?:y|iest)|heart-?warming|romantic|dramatic)\b/gi

/** How it is to feel, wherever that is said: "funny ones only". */
export const moodsIn = (text: string, { passages }: Understanding, known: string[]): string[] =>
  [...new Set([...text.matchAll(MOOD)].map(([mood]) => mood.toLowerCase()))].filter(
    (mood) =>
      !known.some((taste) => taste.toLowerCase().includes(mood)) &&
      !passages.some((passage) => passage.text.toLowerCase().includes(mood)),
  )
