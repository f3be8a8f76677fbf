/** Which stretches of a video answer a request, by what is said in it. */

export { SILENCE_MS, SPEAKING_PAUSE_MS, withoutPauses } from './pauses.ts'
export { withoutRetakes } from './retakes.ts'
export { sameStoryOf, spokenMomentIn } from './known-stretches.ts'
export { isMentioned, type SpokenMoment, spokenMomentsOf, titlesIn } from './spoken-moments.ts'
export { spokenSentencesOf, wordsWithin } from './sentences.ts'
export { titlesOf } from './titles.ts'
export { USUAL_LENGTHS, usualClipMsOf } from './usual-length.ts'
