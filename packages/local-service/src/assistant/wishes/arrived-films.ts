import { AMOUNT } from '../../english/words.ts'
import { FILM_NOUN } from '../../film-names/film-nouns.ts'
import { isQuestion, numbersIn, type Reading } from '../../requests/index.ts'
import { changesPlan, type Wish } from '../wish.ts'

/** "This one is with Anna from the bakery" tells what a film is, and wants nothing of it. */
const TOLD =
  /(?:^|(?<=[.!?] ))(?:(?:and|so|hey|hi)\W+)*(?:here|there|this|it|that|these|those|they|attached)(?: one)?(?:['’]?s| is| are| has| have| was| were)\b(?![^.!?]*\b(?:clips?|shorts?|make|want|need|please|pls|like|right|correct)\b)[^.!?]*/giu
/** "The next one", which has come with these words */
const ARRIVED =
  /\b(?:the )?(?:next|new|newest|latest|another|this|that) (?:one|video|film|episode|lesson|customer|client|week)\b|^next\b/giu
/** Whoever reads messages has learnt to speak of videos. */
const VIDEO =
  /\b(?:episode|lesson|lecture)(?=s?\b)|(?<=\b(?:each|every|per) )(?:talk|speaker|interview|guest)\b/gi

/** "3 more", of a film that nothing was made of yet */
const MORE = new RegExp(
  String.raw`\b(${AMOUNT}) more(?: (?:clips?|shorts?|reels?|ones?))?\b|,? (?:also|too|as well)\b`,
  'giu',
)

const NEW = new RegExp(
  String.raw`\b(${AMOUNT}) (?:new|more|other)(?: ${FILM_NOUN})?\b(?! (?:clips?|shorts?|reels?|moments?)\b)`,
  'giu',
)
/** "2 new episodes" are those that have come. */
const isArrival = (count: string, arrived: string[]): boolean =>
  numbersIn(count)[0] === arrived.length

/** What a message says beside what the films are that came with it: "these are from yesterday" names no earlier one. */
export const withoutTold = (text: string): string =>
  text.replaceAll(TOLD, '').replace(/^[\s,.;!?]+/, '')

/** The films that came as a reader of requests knows them */
export const withoutArrival = (text: string, arrived: string[]): string =>
  text
    .replaceAll(NEW, (words, count: string) => (isArrival(count, arrived) ? '' : words))
    .replaceAll(ARRIVED, 'it')
    .replaceAll(VIDEO, 'video')
    .replaceAll(MORE, (_, count?: string) => (count ? `${count} clips` : ''))

/** "Forgot this one, it belongs at the beginning", after a film of others */
const JOINS =
  /\b(?:add|plus|forgot|forgotten|belongs?|missing|late|instead|replace|swap|exchange|one more|another one|(?:start|begin|open|end|finish|close) (?:it )?with|goes?|before|after|first|last|(?:at|to|in) the (?:very )?(?:end|beginning|start|middle))\b/i
const ALSO = /\b(?:also|too|as well)\b/i
/** What comes for a film of its own */
const APART =
  /\b(?:another|separate|own|new) (?:film|video|movie|customer|client)\b|\bsame\b|\blikewise\b/i

/** Whether films that came late belong to the one film that was made before. */
export function joinsFilmBefore(text: string, { before, made }: Wish, arrived: string[]): boolean {
  const isJoining = JOINS.test(text) || (arrived.length === 1 && ALSO.test(text))
  return arrived.length > 0 && !made && before?.isOneFilm === true && isJoining && !APART.test(text)
}

/** What says how something is to be, and not only that it is wanted */
const tellsWish = ({ passages, subjects, looks }: Reading): boolean =>
  passages.length + subjects.length > 0 || Boolean(looks.aspect ?? looks.level ?? looks.length)

const SAME =
  /\b(?:same|usual|repeat|likewise|ditto|as (?:always|ever|before|last time))\b(?! (?:but|and)\b|[^.!?]*\babout\b)/i

/** "Here's this week's episode, same as always", sent with it, wants the same of it as of the last one. */
export function isOnlySent({ arrived, goal }: Wish, { latest }: Wish): boolean {
  if (!arrived || !goal || !latest) return false
  const { text, acts, subjects, passages } = latest.said
  const tellsMore = passages.some(({ mark }) => mark !== 'wanted' && mark !== 'other')
  if (SAME.test(text) && !tellsMore && !latest.said.looks.aspect) return true
  const isAsked = text.includes('?') && acts.some(isQuestion)
  const isOrder = changesPlan(acts) && (latest.isChange || tellsWish(latest.said))
  return !isAsked && !isOrder && !subjects.includes('stop')
}
