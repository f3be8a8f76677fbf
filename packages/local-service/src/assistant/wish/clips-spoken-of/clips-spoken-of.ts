import {
  countNamed,
  EXCEPTING,
  isLength,
  type MarkedPassage,
  type Reading,
  shapeIn,
} from '../../../requests/index.ts'
import { OTHERS } from '../named-clips/clips-grouped.ts'
import { isAnyone, placesNamed, placesOfAll } from '../named-clips/named-clips.ts'
import { changesPlan, NOBODY, type Spoken } from '../wish.ts'
import type { PresentPlan } from './present.ts'

const SEVERAL = /\b(?:them|they|these|those|all|every\w*|each|both|clips|ones|others|rest)\b/i

export const EXCEPT = new RegExp(String.raw`\b${EXCEPTING} $`, 'i')

/** "Leave the dog as it was", but not "leave the dog out" */
const LEAVING = /\bleave $/i

/** "All of them except the first": a clip that is named to be left as it is. */
export const isKept = ({ text }: Reading, { mark, start, text: words }: MarkedPassage): boolean =>
  mark === 'kept' ||
  EXCEPT.test(text.slice(0, start)) ||
  (LEAVING.test(text.slice(0, start)) && !/^ out\b/i.test(text.slice(start + words.length)))

/** "Square, then", after a message about one clip, is said of that one. */
const isOfSameClip = ({ text, acts, subjects, passages }: Reading): boolean =>
  !SEVERAL.test(text) &&
  !acts.includes('more') &&
  (subjects.includes('back') || passages.every(isLength))

export const MENTIONED =
  /\b(?:the|that|clip|number|nr) (?:[\p{L}\d'’-]+ ){0,3}?(?:ones?|clips?|\d+|\p{L}+(?= (?:is|was|looks)\b))\b/giu

/** "How do I post the second one?" asks, and orders nothing: what is said next may be said of that clip. */
function mentionedIn({ text, acts }: Reading, clips: PresentPlan): number[] {
  if (changesPlan(acts)) return []
  const places = (text.match(MENTIONED) ?? []).map((words) => placesNamed(words, clips))
  return places.findLast(({ length }) => length > 0 && length < clips.titles.length) ?? []
}

/** Of "1 and 4", which "tell the same story", one is too many, but "drop 1 and 4" means both. */
const ALIKE = /^(?!.*\b(?:drop|delete|remove|scrap|bin)\b).*\b(?:the same|identical|alike)\b/i

/** The clips that a message speaks of; "it" are still those that the last one was about. */
export function spokenIn(said: Reading, clips: PresentPlan): Spoken {
  const { titles, present } = clips
  const spokenOf = clips.spokenOf ?? []
  const { text, passages } = said
  const all = [...titles.keys()]
  const spokenAs = (places: number[], count = places.length): Spoken =>
    places.length < titles.length ? { isOfSome: true, places, count } : { ...NOBODY, count }
  if (titles.length <= 1) return NOBODY
  // "One of them in square": whichever it is, it is no other.
  const some = passages.find(
    (each) => each.mark === 'some' || each.mark === 'count' || isAnyone(each.text),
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
  if (names.length === 0) {
    const places = mentionedIn(said, clips)
    return places.length === 0 && clips.spokenOf && isOfSameClip(said)
      ? spokenAs(spokenOf, Math.max(1, spokenOf.length))
      : { ...NOBODY, places }
  }
  const named = names.filter((each) => !isKept(said, each))
  // "Make the others wide, too" means all that aren't.
  const { shapes = [] } = clips
  const { aspect } = said.looks
  const isOfOthers = named.length > 0 && named.every(({ text }) => OTHERS.test(text))
  if (isOfOthers && present.state === 'made' && shapes.some((shape) => shape === aspect))
    return spokenAs(all.filter((at) => shapes[at] !== aspect))
  // "Swap the second, and leave the rest": whatever is not named stays anyway.
  const staying = names.filter((each) => isKept(said, each) && !OTHERS.test(each.text))
  const stayingPlaces = staying.reduce<number[][]>(
    (all, each) => [...all, placesNamed(each.text, clips, all.flat())],
    [],
  )
  const kept = stayingPlaces.flat()
  const counted = named.reduce((sum, each) => sum + (countNamed(each.text) ?? 1), 0)
  // "The first one square too, but keep the tall one" names it twice.
  const isOtherShape = said.looks.aspect !== undefined && staying.some(({ text }) => shapeIn(text))
  const isUnknown =
    present.state === 'made' && !isOtherShape && stayingPlaces.some((places) => places.length === 0)
  if (isUnknown) return { isOfSome: true, places: [], count: Math.max(1, counted) }
  const found = placesOfAll(
    named.map((each) => each.text),
    clips,
    kept,
  )
  // "Keep the first, make the others longer"
  const meant = kept.length > 0 && named.length === 0 ? all : found
  const places = meant.filter((at) => !kept.includes(at))
  // "1 and 4 are the same, one of them can go"
  const isOfOne = some?.mark === 'some' || (!said.looks.aspect && ALIKE.test(text))
  const ofThese = isOfOne ? (countNamed(some?.text ?? '', places.length) ?? 1) : undefined
  return spokenAs(places, ofThese ?? (places.length || Math.min(titles.length, counted)))
}
