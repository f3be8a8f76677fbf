import {
  countNamed,
  isLength,
  type MarkedPassage,
  type Reading,
  resultsNamed,
  shapeIn,
} from '../../requests/index.ts'
import { changesPlan, NOBODY, type Spoken } from '../wish.ts'
import type { PresentPlan } from './present.ts'

const NEWEST = /\b(?:newest|latest|most recent|new)\b/i
const OLD = /\b(?:old|older|earlier|previous)\b/i
/** "The last one makes no sense. Bin that one" */
const THAT = /^(?:it|(?:that|this)(?: one| clip)?)$/i
/** "Get rid of one" may mean any. */
const ANY = /^one(?: of (?:them|these|those))?$/i
/** "The first of the new ones" */
const OF_NEWEST = /\b(?:of|from|among) (?:the|these|those) new\w*(?: (?:ones|clips|\w+))?/i
const OF_THOSE = /(?<!\ball) (?:of|from) (?:these|those|them)$/i
const REST = /\b(?:others?|rest|remaining)\b/i
const EXCEPT = /\b(?:except(?: for)?|apart from|but not|(?:all|every\w*) but) $/i

/** "All of them except the first": a clip that is named to be left as it is. */
export const isKept = ({ text }: Reading, { mark, start }: MarkedPassage): boolean =>
  mark === 'kept' || EXCEPT.test(text.slice(0, start))

/** The clips that some words mean, by the numbers that they have, or by what they are called; none where nobody can tell. */
export function placesNamed(words: string, clips: PresentPlan, kept: number[] = []): number[] {
  const { titles, shapes, newest, spokenOf = [], called } = clips
  if (ANY.test(words)) return []
  if (THAT.test(words) && spokenOf.length > 0) return spokenOf
  // Of those that were made together, the last one was added last.
  if (NEWEST.test(words)) {
    const named = resultsNamed(words.replace(OF_NEWEST, ''), Array(newest.length).fill(''))
    if (named.length > 0 && OF_NEWEST.test(words)) return named.map((at) => newest[at]!)
    return newest.length > 0 && isOfSeveral(words) ? newest : [newest.at(-1) ?? titles.length - 1]
  }
  if (OLD.test(words) && newest.length > 0)
    return [...titles.keys()].filter((at) => !newest.includes(at))
  // "The second of those"
  const those = spokenOf.length > 1 ? spokenOf : newest
  if (OF_THOSE.test(words) && those.length > 1)
    return resultsNamed(words.replace(OF_THOSE, ''), those.map(String)).map((at) => those[at]!)
  const beside = [kept, spokenOf, newest].find(({ length }) => length > 0)
  // Whoever has thrown one away means all that are left, but "the other two" are never all three.
  const isOfAll = (countNamed(words) ?? titles.length) === titles.length
  if (REST.test(words) && !beside) return isOfAll ? [...titles.keys()] : []
  if (REST.test(words)) return resultsNamed(words, titles, beside)
  // "The wide ones", where others aren't
  const shaped = shapes.flatMap((shape, at) => (shape === shapeIn(words) ? at : []))
  if (shaped.length > 0 && shaped.length < shapes.length) return shaped
  const named = resultsNamed(words, titles)
  const found = named.length > 0 ? named : called(words)
  const isClear = found.length === 1 || (isOfSeveral(words) && found.length < titles.length)
  return named.length > 0 || isClear ? found : []
}

/** "The new ones", but not "the newest" */
const isOfSeveral = (words: string): boolean =>
  /\b(?:ones|clips)\b/i.test(words) || (countNamed(words) ?? 1) > 1

const SEVERAL = /\b(?:them|they|these|those|all|every\w*|each|both|clips|ones|others|rest)\b/i

/** "Square, then", after a message about one clip, is said of that one. */
const isOfSameClip = ({ text, acts, subjects, passages }: Reading): boolean =>
  !SEVERAL.test(text) &&
  !acts.includes('more') &&
  (subjects.includes('back') || passages.every(isLength))

const MENTIONED =
  /\b(?:the|that|clip|number|nr) (?:[\p{L}\d'’-]+ ){0,3}?(?:one|clip|\d+|\p{L}+(?= (?:is|was|looks)\b))/giu

/** "How do I post the second one?" asks, and orders nothing: what is said next may be said of that clip. */
function mentionedIn({ text, acts }: Reading, clips: PresentPlan): number[] {
  if (changesPlan(acts)) return []
  const places = (text.match(MENTIONED) ?? []).map((words) => placesNamed(words, clips))
  return places.findLast(({ length }) => length === 1) ?? []
}

/** The clips that a message speaks of; "it" are still those that the last one was about. */
export function spokenIn(said: Reading, clips: PresentPlan): Spoken {
  const { titles, present } = clips
  const spokenOf = clips.spokenOf ?? []
  const { passages } = said
  const all = [...titles.keys()]
  const spokenAs = (places: number[], count = places.length): Spoken =>
    places.length < titles.length ? { isOfSome: true, places, count } : { ...NOBODY, count }
  if (titles.length <= 1) return NOBODY
  // "One of them in square": whichever it is, it is no other.
  const some = passages.find(
    (each) => each.mark === 'some' || each.mark === 'count' || ANY.test(each.text),
  )
  if (some && present.state === 'made' && (said.looks.aspect ?? said.looks.length)) {
    const free = [...all.filter((at) => !spokenOf.includes(at)), ...spokenOf]
    return spokenAs(free.slice(0, countNamed(some.text, titles.length) ?? 1))
  }
  const names = passages.filter(({ mark }) => mark === 'results' || mark === 'kept')
  // "Swap one of them for the storm": nobody can tell which.
  const isOfAny = some?.mark === 'some' && names.length === 0 && said.acts.includes('others')
  if (isOfAny && present.state === 'made')
    return spokenAs([], countNamed(some.text, titles.length) ?? 1)
  if (names.length === 0)
    return clips.spokenOf && isOfSameClip(said)
      ? spokenAs(spokenOf, Math.max(1, spokenOf.length))
      : { ...NOBODY, places: mentionedIn(said, clips) }
  const named = names.filter((each) => !isKept(said, each))
  // "Swap the second, and leave the rest": whatever is not named stays anyway.
  const staying = names.filter((each) => isKept(said, each) && !REST.test(each.text))
  const stayingPlaces = staying.map((each) => placesNamed(each.text, clips))
  const kept = stayingPlaces.flat()
  const counted = named.reduce((sum, each) => sum + (countNamed(each.text) ?? 1), 0)
  const isUnknown = present.state === 'made' && stayingPlaces.some((places) => places.length === 0)
  if (isUnknown) return { isOfSome: true, places: [], count: Math.max(1, counted) }
  const found = [...new Set(named.flatMap((each) => placesNamed(each.text, clips, kept)))]
  // "Keep the first, make the others longer"
  const meant = kept.length > 0 && named.length === 0 ? all : found
  const places = meant.filter((at) => !kept.includes(at))
  const count = places.length || Math.min(titles.length, counted)
  return spokenAs(places, count)
}

/** "The second one", but not "the one with the dog" */
export const namesPlace = (words: string): boolean =>
  resultsNamed(words, Array(30).fill('')).length > 0

/** "Clip 9" of five */
export const isNowhere = (words: string, titles: string[]): boolean =>
  namesPlace(words) && resultsNamed(words, titles).length === 0
