import { countNamed, type Reading, resultsNamed } from '../../requests/index.ts'
import { NOBODY, type Spoken } from '../wish.ts'
import type { Marked } from './marked.ts'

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

/** `before` are those that the last message was about: "it" still means them. */
export function spokenIn(
  { text }: Reading,
  marked: Marked,
  titles: string[],
  before: number[],
): Spoken {
  const [named, keeping] = [marked('results'), marked('kept')]
  if (titles.length <= 1) return NOBODY
  if (named.length + keeping.length === 0)
    return before.length > 0
      ? { ...NOBODY, isOfSome: true, places: before, count: before.length }
      : NOBODY
  const kept = keeping.flatMap((words) => resultsNamed(words, titles))
  const found = meantOf(
    named.map((words) => resultsNamed(words, titles, kept)),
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
    count: ALIKE.test(text) ? 1 : places.length || Math.min(titles.length, countOf(named)),
    kept,
  }
}

const ANY_PLACE = Array.from({ length: 30 }, () => '')

/** "The second one", but not "the one with the dog" */
export const namesPlace = (words: string): boolean => resultsNamed(words, ANY_PLACE).length > 0

/** "Clip 9" of five */
export const isNowhere = (words: string, titles: string[]): boolean =>
  namesPlace(words) && resultsNamed(words, titles).length === 0
