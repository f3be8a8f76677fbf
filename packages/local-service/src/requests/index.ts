/** What people ask for, read from their words. */

export { AMOUNT_IN_WORDS, amountOf } from './words/amounts.ts'
export { type Asked, askedOf, topicsTogether } from './asked.ts'
export type { AskedLength, ClipLength } from './words/asked-length.ts'
export { isPublishing } from './networks/given-wishes.ts'
export { type Step, wantsCutaway } from './words/looks.ts'
export {
  isFarewell,
  messageLineOf,
  scriptIn,
  withAddition,
  withoutCourtesies,
} from './words/message-text.ts'
export type { Form } from './grammar/asked-form.ts'
export { clockOf, type Place, stretchOfPlace } from './places.ts'
export { type Reading, readingOf } from './reading.ts'
export { inEnglish } from './words/own-sentences.ts'
export { THE_SAME } from './own-replies.ts'
export type { AskedTopic } from './words/topics.ts'
export { asksForPrice } from './words/price-question.ts'
