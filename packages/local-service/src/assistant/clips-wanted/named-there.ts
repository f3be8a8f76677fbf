import type { Fate } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import {
  countNamed,
  isLength,
  type MarkedPassage,
  type Reading,
  shapeOfUse,
} from '../../requests/index.ts'
import { ALL, REST } from '../later-message/clips-meant.ts'
import { isKept } from '../later-message/clips-spoken-of.ts'
import { type PresentPlan, presentOf } from '../later-message/present.ts'
import { namesPlace, placesAbout, placesNamed } from '../named-clips.ts'
import type { Facts, Latest, Wish } from '../wish.ts'
import { isOfClip, isOrder, lengthsOfNew, partsSaidIn, type Said } from './parts-said.ts'

/**
 * The clips that are there and that a message names, each with what surely becomes of it; without these it may mean
 * any but those that it leaves as they are.
 */
export type NamedThere = { meant?: Map<string, Fate | undefined>; staying: string[] }

/** "15 seconds each" tells how long those are to be that are named. */
const OF_EACH = /\b(?:seconds?|secs?|s|minutes?|mins?) (?:for )?each\b(?! (?:one|clip|video))/gi
const OTHERS = /\b(?:others?|rest|remaining|else)\b/i
const BOTH = /\bboth\b/i

/** "The two", where a text goes on "for our phones" */
const USE = /^ (?:for|on|in) (?:(?:the|our|my) )?(?:\p{L}+ )?\p{L}+/iu

const withUse = (name: MarkedPassage, { text }: Reading): MarkedPassage => {
  const [use = ''] = USE.exec(text.slice(name.start + name.text.length)) ?? []
  return shapeOfUse(use) ? { ...name, text: name.text + use } : name
}

/** "His daughter is in it, please take her out": a clip is "it". */
const PERSON_OUT = /\b(?:him|her|them)\b[^.!?]* out\b|\bout\b[^.!?]* (?:him|her|them)\b/i

/** The one clip that tells of somebody who is to be taken out of it */
function placeOfPerson({ read, names, besides }: Said, clips: PresentPlan): number[] {
  const [person, ...others] = besides.filter(({ mark }) => mark === 'unwanted')
  if (!person || others.length + names.length > 0 || !PERSON_OUT.test(read.text)) return []
  const places = placesAbout(person.text, clips)
  return places.length === 1 ? places : []
}

/** Whether something is ordered of clips that nothing names */
const isOfUnnamed = (said: Said): boolean =>
  said.names.length === 0 &&
  isOrder(said) &&
  // "Leave out the bit about my aunt"
  (said.besides.some(({ mark }) => mark === 'unwanted') ||
    (said.besides.every(isLength) &&
      (said.read.looks.aspect ?? said.read.looks.length) !== undefined))

/** "The goat one", but not "the goat", which may be in a clip of something else */
const CLIP = /\b(?:ones?|clips?|videos?|versions?|number)\b/i

/** What surely becomes of a clip that somebody names so, and says this of */
function fateOf({ read, besides }: Said, name: string, shape?: Aspect): Fate | undefined {
  const { acts, subjects, looks } = read
  if (acts.includes('others') || acts.includes('more')) return undefined
  const isOfLength = looks.length !== undefined || besides.some(isLength)
  const isOfShape = looks.aspect !== undefined && looks.aspect !== 'own' && looks.aspect !== shape
  if (!subjects.includes('delete')) return isOfLength || isOfShape ? 'changes' : undefined
  const isOfMore = isOfLength || besides.length > 0 || acts.includes('change')
  return isOfMore || subjects.includes('cut') || !CLIP.test(name) ? undefined : 'goes'
}

/** Nobody means three clips, or one, who speaks of two. */
function placesOf(words: string, clips: PresentPlan): number[] {
  const places = placesNamed(words, clips)
  if (namesPlace(words)) return places
  const count = BOTH.test(words) ? 2 : (countNamed(words) ?? places.length)
  return places.length === count ? places : []
}

/** The places of the clips that each name means; "the others" are all that no other name does. */
function placesByName(names: MarkedPassage[], clips: PresentPlan): Map<MarkedPassage, number[]> {
  const [others = [], own = []] = [true, false].map((isOfOthers) =>
    names.filter(({ text }) => OTHERS.test(text) === isOfOthers),
  )
  const places = own.map((each) => placesOf(each.text, clips))
  const left = [...clips.titles.keys()].filter((at) => !places.flat().includes(at))
  const isCounted = ({ text }: MarkedPassage): boolean =>
    own.length > 0 && (countNamed(text) ?? left.length) === left.length
  return new Map([
    ...own.map((each, at) => [each, places[at]!] as const),
    ...others.map((each) => [each, isCounted(each) ? left : []] as const),
  ])
}

/**
 * Which clips a message means, where it names each of them by what can be looked up: its place, its shape, or what
 * only that one tells. Nothing where it may mean any other one, too.
 */
export function namedThere(there: Wish, { said }: Latest, facts: Facts): NamedThere | undefined {
  const clips = presentOf(there, facts)
  const { projectIds } = there.results!
  const passages = said.passages.map((each) => (isOfClip(each) ? withUse(each, said) : each))
  const names = passages.filter(isOfClip)
  if (said.subjects.includes('back')) return undefined
  const places = placesByName(names, clips)
  if (names.some((each) => places.get(each)!.length === 0)) return undefined
  const idsOf = (each: MarkedPassage): string[] => places.get(each)!.map((at) => projectIds[at]!)
  const parts = partsSaidIn(said, passages, clips)
  const ofPersons = new Map(parts.map((part) => [part, placeOfPerson(part, clips)]))
  const meant = new Map(
    parts.filter(isOrder).flatMap((part) => {
      const own = part.names.filter((each) => !isKept(said, each))
      const named = own.flatMap((each) =>
        places
          .get(each)!
          .map((at) => [projectIds[at]!, fateOf(part, each.text, clips.shapes?.[at])] as const),
      )
      const cut = ofPersons.get(part)!.map((at) => [projectIds[at]!, 'changes'] as const)
      return [...named, ...cut]
    }),
  )
  // "Only the first two stay, and both wide": those that are kept change, too.
  const isOut = said.subjects.includes('delete')
  const kept = isOut ? [] : names.filter((each) => isKept(said, each)).flatMap(idsOf)
  const staying = kept.filter((id) => !meant.has(id))
  const besides = names.reduce(
    (text, each) => text.replace(each.text, ' '),
    said.text.replace(OF_EACH, ' '),
  )
  const isOfAny =
    ALL.test(besides) ||
    REST.test(besides) ||
    parts.some((part) => isOfUnnamed(part) && ofPersons.get(part)!.length === 0)
  // "One more about the flood, 15 seconds" leaves all as they are that there are.
  const isOfNew = names.length === 0 && lengthsOfNew(said).length > 0
  if (isOfNew && !isOfAny) return { meant, staying: [] }
  if (meant.size === 0 || isOfAny) return staying.length > 0 ? { staying } : undefined
  return { meant, staying }
}
