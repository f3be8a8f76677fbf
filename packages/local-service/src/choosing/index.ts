/** Which stretches of a video answer a request, by what is said in it. */

export { bestTogether } from './best-together.ts'
export {
  beside,
  doMeet,
  doOverlap,
  type Film,
  lengthOf,
  openPassagesOf,
  type Part,
  partsIn,
  restOf,
  sharedMsOf,
  speechIn,
  type Stretch,
} from './film.ts'
export { SILENCE_MS, SPEAKING_PAUSE_MS, withoutPauses } from './pauses.ts'
export { type ClipSentence, partsShowing, storySentencesOf } from './clip-sentences.ts'
export { titlesShowing } from './clip-titles.ts'
export { stayingIn } from './going-first.ts'
export { isIn, storySaidAround } from './stories-around.ts'
export { quotesOf, saidBeside, sharesSaid } from './sentence-named.ts'
export { withoutRetakes } from './retakes.ts'
export {
  isAsWanted,
  LEAST_LEFT,
  sameStoryOf,
  spokenMomentIn,
  wholeSentencesIn,
} from './known-stretches.ts'
export { offeredPartsIn, storyPartsIn } from './film-stories.ts'
export { questionRoundIn, questionsAnsweredIn } from './question-round.ts'
export {
  isMentioned,
  MOST_SHORTENED,
  rangeOf,
  type SpokenMoment,
  spokenMomentsOf,
  titlesIn,
} from './spoken-moments.ts'
export { type Speech, spokenSentencesOf, wordsWithin } from './sentences.ts'
export { isPieceOfFilm, tellingWordsIn } from './telling-words.ts'
export { titlesBySentence, titlesOf } from './titles.ts'
export type { LikelyPassage } from './likely-passage.ts'
export { PER_LIKENESS } from './meant-stories.ts'
export {
  besideUnwanted,
  saidPassagesOf,
  type TopicSearch,
  topicSearchIn,
} from './topic-passages.ts'
export { withWholeRange } from './told-ranges.ts'
export { unwantedIn } from './unwanted-parts.ts'
export { lengthMeantIn, LONG_TEASER_MS, USUAL_LENGTHS, usualClipMsOf } from './usual-length.ts'
export { storiesOf } from './stories.ts'
export { tellerOf } from './tellers.ts'
export { placesAround, placesWithin } from './told-around.ts'
