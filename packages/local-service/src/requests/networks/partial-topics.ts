import type { Passage, Understanding, Wish } from '@kavrix/request-reader'

import type { GrammarReading } from '../grammar/grammar-reading.ts'
import type { WantedTopic } from '../words/topics.ts'
import { isSpared } from './understood-limits.ts'

/** Whether a wish speaks of some of these words. */
export const isWithin = ({ start, text }: Passage, wish: Wish): boolean =>
  wish.start < start + text.length && wish.start + wish.text.length > start

/** "They'll love the goats!" */
const LIKED =
  /\b(?:they|everybody|everyone|people|the \w+)(?:'ll| will| would)? (?:all )?(?:love|like|enjoy) $/i

/** "The oven should be in it", "must haves: the goats and the dog" */
const MUST =
  /\b(?:should|must|has to|have to|needs? to|ought to) (?:(?:definitely|really|also|still|please) )?(?:be|stay|go|remain|appear) (?:in|there)\b/i
const MUST_AHEAD = new RegExp(String.raw`^[^.!?,;]{0,24}${MUST.source}(?! out)`, 'i')
const MUST_BEHIND = new RegExp(
  String.raw`(?:\bmust[- ]haves?\b|${MUST.source}:)[^.!?]*$|\bso (?:should|must) $`,
  'i',
)

/** "One of them about the dog", "start with the goats" */
export const isOfSome = (text: string, passage: Passage, { wishes }: Understanding): boolean =>
  LIKED.test(text.slice(0, passage.start)) ||
  MUST_BEHIND.test(text.slice(0, passage.start)) ||
  MUST_AHEAD.test(text.slice(passage.start + passage.text.length)) ||
  wishes.some((wish) => wish.manner === 'some' && isWithin(passage, wish))

/** "The other three you can choose" */
const OPEN_REST =
  /\b(?:others?|rest)\b[^.!?]{0,24}\b(?:you (?:can |may )?(?:choose|pick|decide)|up to you|your choice|whatever|anything)\b/i

/** Which of the topics only some of the clips are to show. */
export function withParts(
  text: string,
  reading: GrammarReading,
  wanted: WantedTopic[],
): WantedTopic[] {
  const isPart = (reading.isPart && wanted.length === 1) || OPEN_REST.test(text)
  const named = wanted.filter((topic) => !isSpared(topic, reading.beyond))
  return isPart ? named.map((topic) => ({ ...topic, count: undefined, isOfSome: true })) : named
}
