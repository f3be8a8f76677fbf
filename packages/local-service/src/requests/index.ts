/** What people ask for, read from their words. */

export type { Act, MarkedPassage, Present, Subject } from '@kavrix/request-reader'

export { type Asked, askedOf, isCountTold, takenOutOf, wantSame } from './asked.ts'
export { descriptionsIn } from './descriptions.ts'
export type { Form } from './form.ts'
export { firstOrderOf } from './first-order.ts'
export { kindSoughtIn, type Share, sharesOf, topicOf, topicsSought } from './clip-shares.ts'
export { type CutPiece, cutPiecesIn, quotedIn } from './cut-pieces.ts'
export { countsOnly, countsSome, isSameCounted, namesNothing, tellsWhatStays } from './cuts-said.ts'
export type { CutWant } from './cut-wants.ts'
export { clearlySaid } from './clearly-said.ts'
export { withShapesJoined } from './shapes-joined.ts'
export { countedBeside } from './counted-beside.ts'
export { MOST_ORDERS, ordersSaidIn, partsOf, withoutJoin } from './message-parts.ts'
export { namesQuestions } from './marked/asker.ts'
export { EACH_SPEAKER } from './marked/each-speaker.ts'
export { countNamed, countTogether, furtherNamed } from './marked/counts.ts'
export {
  clockOf,
  isWholeClip,
  type Place,
  placesNamed,
  stretchOfPlace,
} from './marked/film-parts.ts'
export { fractionIn } from './marked/fractions.ts'
export { isLength, lengthNamed, type MarkedLength, msNamed } from './marked/lengths.ts'
export { listIn, namesStory } from './marked/names-listed.ts'
export { inDigits, numbersIn, ORDINALS } from './words/numbers.ts'
export { sharesIn, type TopicShare } from './marked/shares.ts'
export { topicNamed, topicPhraseOf, topicsTogether } from './topic-phrases.ts'
export { type PlanLine, withPlanLines } from './plan-lines.ts'
export { planPiecesOf, struckOf } from './plan-pieces.ts'
export type { Order } from './order.ts'
export { clipsOrdered, type OrderedClips, themeIn } from './ordered-clips.ts'
export { isOnlyAsking, questionsIn } from './parted-questions.ts'
export { placesOfClips } from './number-meant.ts'
export { readingOf } from './read-message.ts'
export type { Reading } from './reading.ts'
export {
  type AskedLength,
  type ClipLength,
  lengthToldIn,
  LONGEST_CLIP_MS,
} from './words/asked-length.ts'
export type { IsClip } from './words/clips-called.ts'
export type { GivenName } from './words/name-words.ts'
export { namesGivenIn } from './words/names-given.ts'
export { namesBrand } from './words/brand.ts'
export { EXCEPTING } from './words/excepting.ts'
export {
  isClause,
  isMood,
  isOnlyMood,
  isOfTaste,
  kindAndSubjectIn,
  likeOf,
  moodLackedIn,
  moodNamed,
  moodSaidIn,
  namesHeld,
  namesKind,
  wantsAdvice,
} from './words/moods.ts'
export { looksIn, shapeIn, type Step, wantsCutaway } from './words/looks.ts'
export { PLACE_WANTED, shapeOfPlace, shapeOfUse } from './words/places.ts'
export { SHAPE, SHAPE_WORDS } from './words/shape-words.ts'
export {
  namesShapesApart,
  shapesOfEachIn,
  shapesSaidIn,
  type ShapesTogether,
  shapesTogetherIn,
} from './words/shapes-of-each.ts'
export { withKeptSaid } from './words/kept-said.ts'
export { namesPartOfClip } from './words/parts-of-clips.ts'
export type { ClipShare } from './words/shares-of-clips.ts'
export { itemsNumberedIn } from './words/items-numbered.ts'
export { withShortWordsSpelt } from './words/short-words.ts'
export { wantsOfMany } from './words/several-stories.ts'
export { messageLineOf, scriptIn, withAddition } from './words/message-text.ts'
export { inEnglish } from './words/own-sentences.ts'
export { RETRACTING } from './words/taken-back.ts'
export { besideWhole, namesWhole } from './words/whole-stories.ts'
export { type AskedTopic, isWithin, type WantedTopic } from './words/topics.ts'
