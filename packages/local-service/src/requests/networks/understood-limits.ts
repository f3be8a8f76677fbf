import type { Understanding } from '@kavrix/request-reader'

import { stemOf, wordsIn } from '../../english/words.ts'
import type { AskedTopic } from '../words/topics.ts'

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
