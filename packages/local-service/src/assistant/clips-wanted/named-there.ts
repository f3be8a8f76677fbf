import type { Fate } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import {
  countNamed,
  isLength,
  type MarkedPassage,
  ordersSaidIn,
  type Reading,
  readingOf,
  shapeOfUse,
} from '../../requests/index.ts'
import { ALL, REST } from '../later-message/clips-meant.ts'
import { isKept } from '../later-message/clips-spoken-of.ts'
import { type PresentPlan, presentOf } from '../later-message/present.ts'
import { namesPlace, placesNamed } from '../named-clips.ts'
import { changesPlan, type Facts, type Latest, type Wish } from '../wish.ts'

/**
 * The clips that are there and that a message names, each with what surely becomes of it; without these it may mean
 * any but those that it leaves as they are.
 */
export type NamedThere = { meant?: Map<string, Fate | undefined>; staying: string[] }

/** Also behind a smiley */
const SENTENCES = /(?<=[.!?]\s+|:[()]\s+)(?=\S)/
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

/** One thing that a message says, with what it names for that */
type Said = { read: Reading; names: MarkedPassage[]; besides: MarkedPassage[] }

const isOfClip = ({ mark }: MarkedPassage): boolean => mark === 'results' || mark === 'kept'

/** What a message says, one thing after the other */
function partsSaidIn(
  { text }: Reading,
  passages: MarkedPassage[],
  { present }: PresentPlan,
): Said[] {
  let end = 0
  return text
    .split(SENTENCES)
    .flatMap((sentence) => ordersSaidIn(sentence, present))
    .map((part) => {
      const start = end
      end += part.length
      const own = passages.filter((each) => each.start >= start && each.start < end)
      return {
        read: readingOf(part, present),
        names: own.filter(isOfClip),
        besides: own.filter((each) => !isOfClip(each)),
      }
    })
}

const isOrder = ({ read: { acts } }: Said): boolean => changesPlan(acts) || acts.includes('tool')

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
  if (names.length === 0 || said.subjects.includes('back')) return undefined
  const places = placesByName(names, clips)
  if (names.some((each) => places.get(each)!.length === 0)) return undefined
  const idsOf = (each: MarkedPassage): string[] => places.get(each)!.map((at) => projectIds[at]!)
  const parts = partsSaidIn(said, passages, clips)
  const meant = new Map(
    parts.filter(isOrder).flatMap((part) => {
      const own = part.names.filter((each) => !isKept(said, each))
      return own.flatMap((each) =>
        places
          .get(each)!
          .map((at) => [projectIds[at]!, fateOf(part, each.text, clips.shapes?.[at])] as const),
      )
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
  const isOfAny = ALL.test(besides) || REST.test(besides) || parts.some(isOfUnnamed)
  if (meant.size === 0 || isOfAny) return staying.length > 0 ? { staying } : undefined
  return { meant, staying }
}
