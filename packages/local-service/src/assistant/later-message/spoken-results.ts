import { filmWordsIn } from '../../film-names/film-words.ts'
import {
  countNamed,
  type MarkedPassage,
  type Reading,
  resultsNamed,
  shapeIn,
} from '../../requests/index.ts'
import type { PresentPlan } from './present.ts'

const NEW = /\b(?:newest|latest|most recent|new)\b/i
const OLD = /\b(?:old|older|earlier|previous)\b/i
/** "The last one makes no sense. Bin that one" */
const THAT = /^(?:it|them|(?:that|this|these|those)(?: ones?| clips?| two| three)?)$/i
const OF_THOSE = /(?<!\ball) (?:of|from) (?:these|those|them)$/i
const AND = /\s*(?:&|\band\b)\s*/i
const REST = /\b(?:others?|rest|remaining)\b/i
/** "Clip 2, the wide one": a number is counted from all, and "the second wide one" isn't. */
const NUMBER = /(?<!\b(?:the|these|those|first|last|other) )\b\d+\b/i

/** "Get rid of one" may mean any. */
export const isAnyone = (words: string): boolean =>
  /^one(?: of (?:them|these|those))?$/i.test(words)

/** "The new ones", but not "the newest" */
const isOfSeveral = (words: string): boolean =>
  /\b(?:ones|clips)\b/i.test(words) || (countNamed(words) ?? 1) > 1

/** What sets some clips apart from the others: that they are new, their shape, or the film that they show. */
function groupNamed(words: string, clips: PresentPlan): number[] {
  const { titles, shapes, films, newest, added, spokenOf = [] } = clips
  const all = [...titles.keys()]
  const shape = shapeIn(words)
  const named = filmWordsIn(words)
  const groups = [
    OF_THOSE.test(words) ? (spokenOf.length > 1 ? spokenOf : newest) : [],
    NEW.test(words) ? (added.length > 0 ? added : all.slice(-1)) : [],
    OLD.test(words) && added.length > 0 ? all.filter((at) => !added.includes(at)) : [],
    all.filter((at) => shape && shapes[at] === shape),
    all.filter((at) => films[at]?.some((film) => named.includes(film))),
  ].filter(({ length }) => length > 0)
  const group = all.filter((at) => groups.every((each) => each.includes(at)))
  return group.length < all.length ? group : []
}

/**
 * The clips that some words mean: by what sets them apart, by their places, or by what they are called.
 * None where nobody can tell; `kept` are those that the same message leaves as they are.
 */
export function placesNamed(words: string, clips: PresentPlan, kept: number[] = []): number[] {
  const { titles, newest, spokenOf = [], called } = clips
  if (isAnyone(words)) return []
  if (THAT.test(words) && spokenOf.length > 0) return spokenOf
  const group = NUMBER.test(words) ? [] : groupNamed(words, clips)
  const pieces = /\bof\b/i.test(words) ? [words] : words.split(AND)
  if (group.length > 0 && pieces.length > 1)
    return [...new Set(pieces.flatMap((piece) => placesNamed(piece, clips, kept)))]
  if (group.length > 0 && !REST.test(words)) {
    const left = [OF_THOSE, NEW, OLD].reduce((text, each) => text.replace(each, ''), words)
    const own = group.map((at) => titles[at]!)
    const named = resultsNamed(left.replaceAll(/\s+/g, ' '), own)
    if (named.length > 0) return named.map((at) => group[at]!)
    // Of those that were made together, the last one was added last.
    return NEW.test(words) && !isOfSeveral(words) ? group.slice(-1) : group
  }
  if (REST.test(words)) {
    const beside = [kept, spokenOf, newest].find(({ length }) => length > 0)
    // Whoever has thrown one away means all that are left, but "the other two" are never all three.
    const isOfAll = (countNamed(words) ?? titles.length) === titles.length
    return beside ? resultsNamed(words, titles, beside) : isOfAll ? [...titles.keys()] : []
  }
  const named = resultsNamed(words, titles)
  if (named.length > 0) return named
  const found = called(words)
  const isClear = found.length === 1 || (isOfSeveral(words) && found.length < titles.length)
  return isClear ? found : []
}

/** "The second one", but not "the one with the dog" */
export const namesPlace = (words: string): boolean =>
  resultsNamed(words, Array(30).fill('')).length > 0

/** "Clip 9" of five */
export const isNowhere = (words: string, titles: string[]): boolean =>
  namesPlace(words) && resultsNamed(words, titles).length === 0

const EXCEPT = /\b(?:except(?: for)?|apart from|but not|(?:all|every\w*) but) $/i

/** "All of them except the first": a clip that is named to be left as it is. */
export const isKept = ({ text }: Reading, { mark, start }: MarkedPassage): boolean =>
  mark === 'kept' || EXCEPT.test(text.slice(0, start))
