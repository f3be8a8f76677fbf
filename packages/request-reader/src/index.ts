export { type ClipsAfter, clipsAfter, type Outcome, type StoryAfter } from './clips/clips-after.ts'
export { phrasesOf } from './clips/conversation.ts'
export { kindsOf, meanOf } from './clips/kinds.ts'
export type { Extent, Fate, KnownStory, Shape } from './clips/known-story.ts'
export { type KnownSentence, sentencesAfter } from './clips/sentences-after.ts'
export { kindsTold, STORY_KINDS, type StoryKind } from './clips/told-kinds.ts'
export { kindsWanted } from './clips/wanted-kinds.ts'
export { type SoughtStory, storyOddsOf } from './topics/story-odds.ts'
export { COMMON_WORDS } from './messages/echoes.ts'
export type { Act, Subject } from './messages/meanings.ts'
export type { MarkedPassage, MessageReading } from './messages/message-reading.ts'
export { messageReadingOf } from './messages/message-reading.ts'
export { ordersIn } from './messages/orders.ts'
export { keepReadings, type Readings, readingsSoFar } from './messages/likelihoods.ts'
export type { Present } from './messages/present.ts'
export { ofEachText, readOnce } from './read-once.ts'
export { missingIn } from './shortening/least-missed.ts'
export {
  createWorth,
  type Link,
  toldOfSentences,
  type ToldStory,
} from './shortening/worth-of-kept.ts'
export { titlesWithin } from './titles/titles-within.ts'
export { knownVocabulary } from './vocabulary.ts'
