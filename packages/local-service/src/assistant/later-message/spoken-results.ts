import { countNamed, type MarkedPassage, type Reading, resultsNamed } from '../../requests/index.ts'
import { NOBODY, type Spoken } from '../wish.ts'
import type { PresentPlan } from './present.ts'

/** "The two with the dog" */
const countOf = (phrases: string[]): number =>
  phrases.reduce((sum, phrase) => {
    const [, amount = ''] = /^(?:the )?(?:other |last |first |middle )?(\w+)\b/i.exec(phrase) ?? []
    return sum + (countNamed(amount) ?? 1)
  }, 0)

/**
 * "1 and 5 are the same, get rid of 5" means the last, and so does "1 and 3 are nice, 2 is boring":
 * who means all of them doesn't count them.
 */
function meantOf(all: number[][], count: number): number[] {
  const [last = [], ...others] = all.toReversed()
  const isSaidAgain = others.some((places) => last.every((place) => places.includes(place)))
  const every = [...new Set(all.flat())]
  return last.length > 0 && (isSaidAgain || every.length === count) ? last : every
}

/** Of "1 and 4", which "tell the same story", one is too many, but "drop 1 and 4" means both. */
const ALIKE = /^(?!.*\b(?:drop|delete|remove|scrap|bin)\b).*\b(?:the same|identical|alike)\b/i

const NEWEST = /\b(?:newest|latest|most recent|new)\b/i
const ALL = /\b(?:all|every|both)\b/i
const REST = /\b(?:others?|rest)\b/i

/** The clips that somebody may speak of; of those that came last, if not all did, their places. */
export type Clips = Omit<PresentPlan, 'present' | 'lengthMs'>

/** Who has 3 clips and gets 2 more means one of these with "the second one", and with "the fourth" one of all. */
function placesNamed(words: string, clips: Clips, kept: number[] = []): number[] {
  const { titles, newest, hasOwnPlaces, spokenOf } = clips
  // Of those that were made together, the last one was added last.
  if (NEWEST.test(words)) return newest.length > 0 ? newest : [titles.length - 1]
  if (newest.length === 2 && /\bboth\b/i.test(words)) return newest
  const beside = [kept, newest, spokenOf].find(({ length }) => length > 0)
  if (REST.test(words)) return resultsNamed(words, titles, beside)
  const among = resultsNamed(
    words,
    newest.map(() => ''),
  )
  // "The first two" of two that came last would be all of these.
  const isAmong =
    hasOwnPlaces &&
    among.length < newest.length &&
    among.length === resultsNamed(words, ANY_PLACE).length
  return isAmong && namesPlace(words) && !ALL.test(words)
    ? among.map((at) => newest[at]!)
    : resultsNamed(words, titles)
}

const EXCEPT = /\b(?:except(?: for)?|apart from|but not|all but) $/i

/** The words for clips that are meant, and for those that are to stay: "all of them except the first". */
function namesIn({ text, passages }: Reading): { named: string[]; keeping: string[] } {
  const isKept = ({ mark, start }: MarkedPassage): boolean =>
    mark === 'kept' || EXCEPT.test(text.slice(0, start))
  const names = passages.filter(({ mark }) => mark === 'results' || mark === 'kept')
  const textsOf = (of: MarkedPassage[]): string[] => of.map((each) => each.text)
  return {
    named: textsOf(names.filter((each) => !isKept(each))),
    keeping: textsOf(names.filter(isKept)),
  }
}

/** `before` are those that the last message was about: "it" still means them. */
export function spokenIn(said: Reading, clips: Clips, before: number[]): Spoken {
  const { titles } = clips
  const { named, keeping } = namesIn(said)
  if (titles.length <= 1) return NOBODY
  // "One of them in square": whichever it is, it is no other.
  const [some] = said.ofSome?.[0]?.passages ?? []
  if (some?.mark === 'some') {
    const places = titles.map((_, at) => at).slice(0, countNamed(some.text, titles.length) ?? 1)
    return { isOfSome: places.length < titles.length, places, count: places.length, kept: [] }
  }
  if (named.length + keeping.length === 0)
    return before.length > 0
      ? { ...NOBODY, isOfSome: true, places: before, count: before.length }
      : NOBODY
  const kept = keeping.flatMap((words) => placesNamed(words, clips))
  const found = meantOf(
    named.map((words) => placesNamed(words, clips, kept)),
    titles.length,
  )
  const others = titles.flatMap((_, at) => (kept.includes(at) ? [] : at))
  // "The one with the sleeve is fine, redo the others", where no title tells of a sleeve
  if (keeping.length > 0 && kept.length === 0 && found.length === titles.length)
    return { ...NOBODY, isOfSome: true, count: Math.max(1, titles.length - countOf(keeping)) }
  // "Keep the first, make the others longer"
  const isOfOthers = kept.length > 0 && found.length === 0
  const places = isOfOthers ? others : [...new Set(found)]
  return {
    isOfSome: places.length < titles.length,
    places: places.length < titles.length ? places : [],
    count: ALIKE.test(said.text) ? 1 : places.length || Math.min(titles.length, countOf(named)),
    kept,
  }
}

const ANY_PLACE = Array.from({ length: 30 }, () => '')

/** "The second one", but not "the one with the dog" */
export const namesPlace = (words: string): boolean => resultsNamed(words, ANY_PLACE).length > 0

/** "Clip 9" of five */
export const isNowhere = (words: string, titles: string[]): boolean =>
  namesPlace(words) && resultsNamed(words, titles).length === 0
