/** What people ask for, read from their words. */

export { AMOUNT_IN_WORDS, amountOf } from './amounts.ts'
export { type Asked, askedOf, topicsTogether } from './asked.ts'
export type { AskedLength, ClipLength } from './asked-length.ts'
export { isPublishing } from './given-wishes.ts'
export { type Step, wantsCutaway } from './looks.ts'
export {
  isFarewell,
  messageLineOf,
  scriptIn,
  withAddition,
  withoutCourtesies,
} from './message-text.ts'
export type { Form } from './asked-form.ts'
export { clockOf, type Place, stretchOfPlace } from './places.ts'
export { type Reading, readingOf } from './reading.ts'
export { inEnglish } from './own-sentences.ts'
export { THE_SAME } from './own-replies.ts'
export type { AskedTopic } from './topics.ts'
export { asksForPrice } from './price-question.ts'
