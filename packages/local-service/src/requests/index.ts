/** What people ask for, read from their words. */

export type { Act, MarkedPassage, Present } from '@kavrix/request-reader'

export { type Asked, askedOf, topicsTogether } from './asked.ts'
export type { Form } from './grammar/asked-form.ts'
export { countNamed, furtherNamed } from './marked/counts.ts'
export { clockOf, type Place, placesNamed, stretchOfPlace } from './marked/film-parts.ts'
export { isLength, lengthNamed, type MarkedLength } from './marked/lengths.ts'
export { resultsNamed } from './marked/named-results.ts'
export { topicNamed, topicPhraseOf } from './networks/topic-passages.ts'
export { isPublishing } from './networks/given-wishes.ts'
export { type PlanLine, withPlanLines } from './plan-lines.ts'
export { type Reading, readingOf } from './reading.ts'
export type { AskedLength, ClipLength } from './words/asked-length.ts'
export { type Step, wantsCutaway } from './words/looks.ts'
export { messageLineOf, scriptIn, withAddition } from './words/message-text.ts'
export { inEnglish } from './words/own-sentences.ts'
export type { AskedTopic } from './words/topics.ts'
