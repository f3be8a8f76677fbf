/** Which stretches of a video answer a request, by what is said in it. */

export { type Asked, askedOf } from './asked.ts'
export {
  namesSummary,
  wantsCutaway,
  wantsNoPauses,
  wantsNoRetakes,
  wantsSummary,
  withoutUnwanted,
} from './asked-form.ts'
export { type ClipLength, withoutLengths } from './asked-length.ts'
export { type AskedTopic, namesTopic } from './asked-topic.ts'
export { isSmallWord, NUMBER_WORDS, stemOf, wordsIn } from './english.ts'
export { SILENCE_MS, SPEAKING_PAUSE_MS, withoutPauses } from './pauses.ts'
export { withoutRetakes } from './retakes.ts'
export * from './spoken-moments.ts'
export { spokenSentencesOf, wordsWithin } from './sentences.ts'
export { titlesOf } from './titles.ts'
export { USUAL_LENGTHS, usualClipMsOf } from './usual-length.ts'
