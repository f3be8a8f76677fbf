import { stemOf, wordsIn } from '../../english/words.ts'
import type { AskedTopic } from '../words/topics.ts'

/** "Don't cut the joke" */
const SPARING = /^(?:don't|do not|never|without) /i

/** Nobody can promise that something stays where the best is chosen; it is no topic for that. */
export const isSpared = ({ stems }: AskedTopic, beyond: string[]): boolean =>
  beyond.some(
    (wish) => SPARING.test(wish) && wordsIn(wish).some((word) => stems.includes(stemOf(word))),
  )
