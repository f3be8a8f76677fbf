/** Which stretches of a video answer a request, by what is said in it. */

export { type Asked, askedOf } from './asked.ts'
export { wantsCutaway, wantsNoPauses, wantsSummary } from './asked-form.ts'
export { type ClipLength, withoutLengths } from './asked-length.ts'
export { type AskedTopic, namesTopic } from './asked-topic.ts'
export { isSmallWord, stemOf, wordsIn } from './english.ts'
export { withoutPauses } from './pauses.ts'
export * from './spoken-moments.ts'
export { spokenSentencesOf, wordsWithin } from './sentences.ts'
export { titlesOf } from './titles.ts'
