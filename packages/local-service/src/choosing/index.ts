/** Which stretches of a video answer a request, by what is said in it. */

export {
  asLongAs,
  beside,
  doOverlap,
  type Film,
  lengthOf,
  lengthOfAll,
  openPassagesOf,
  type Part,
  partsIn,
  restOf,
  sharedMsOf,
  speechIn,
  type Stretch,
} from './film.ts'
export { SILENCE_MS, SPEAKING_PAUSE_MS, withoutPauses } from './pauses.ts'
export { lastTakesIn } from './last-takes.ts'
export {
  isAsWanted,
  isTooShort,
  LEAST_LEFT,
  sameStoryOf,
  spokenMomentIn,
  wholeSentencesIn,
} from './known-stretches.ts'
export { questionRoundIn } from './question-round.ts'
export { isMentioned, spokenMomentsOf, titlesIn } from './spoken-moments.ts'
export { type Speech, spokenSentencesOf, wordsWithin } from './sentences.ts'
export { tellingWordsIn } from './telling-words.ts'
export { titlesOf } from './titles.ts'
export {
  type LikelyPassage,
  saidPassagesOf,
  type TopicSearch,
  topicSearchIn,
} from './topic-passages.ts'
export { lengthMeantIn, USUAL_LENGTHS, usualClipMsOf } from './usual-length.ts'
