import {
  countNamed,
  isLength,
  type MarkedPassage,
  type Reading,
  shapeOfUse,
} from '../../../../requests/index.ts'
import { ALL, REST } from '../../clips-spoken-of/clips-meant.ts'
import { EXCEPT } from '../../clips-spoken-of/clips-spoken-of.ts'
import type { PresentPlan } from '../../clips-spoken-of/present.ts'
import { isOfClip } from '../../marked.ts'
import { aboutIn, placesAbout } from '../../named-clips/clips-about.ts'
import { OTHERS } from '../../named-clips/clips-grouped.ts'
import { namesPlace, placesNamed } from '../../named-clips/named-clips.ts'
import { partsSaidIn, type Said } from './parts-said.ts'
import { withShapeOfGone, withShapesNamed } from './shapes-named.ts'

/** All that a message says, with the places of the clips that each of its names means */
export type NamesSaid = {
  parts: Said[]
  names: MarkedPassage[]
  places: Map<MarkedPassage, number[]>
}

/** "Everything else" */
const ELSE = /^ else\b/i
const BOTH = /\bboth\b/i
const THOSE = /\b(?:it|they|them|that|those|these)\b/i

/** "The two", where a text goes on "for our phones" */
const USE = /^ (?:for|on|in) (?:(?:the|our|my) )?(?:\p{L}+ )?\p{L}+/iu

const withUse = (name: MarkedPassage, { text }: Reading): MarkedPassage => {
  const [use = ''] = USE.exec(text.slice(name.start + name.text.length)) ?? []
  return shapeOfUse(use) ? { ...name, text: name.text + use } : name
}

/** Nobody means three clips, or one, who speaks of two. */
function placesOf(words: string, clips: PresentPlan): number[] {
  const places = placesNamed(words, clips)
  if (namesPlace(words)) return places
  const count = BOTH.test(words) ? 2 : (countNamed(words) ?? places.length)
  return places.length === count ? places : []
}

/** "The one with the shy boy is so beautiful" */
const ONE_WITH =
  /\b(?:the|that) (?:one|clip|story) (?:with|about|where|of) ([^,.;:!?]+?)(?= (?:is|are|was|stays|has|can|made|makes)\b|[,.;:!?]|$)/gi

/** The places of the clips that a text speaks of, whatever it says of them */
function placesMentioned(text: string, clips: PresentPlan): number[] {
  const names = [...text.matchAll(ONE_WITH)].map(([, name]) => name!)
  return names.length > 0
    ? names.flatMap((name) => aboutIn(name, [...clips.titles.keys()], clips))
    : placesAbout(text, clips)
}

/** All sentences but the last */
const EARLIER = /^.*[.!?](?=\s)/s

/** The places of the clips that each name means; "the others" are all that nothing else names. */
function placesByName(
  names: MarkedPassage[],
  text: string,
  clips: PresentPlan,
): Map<MarkedPassage, number[]> {
  const isOfOthers = (each: MarkedPassage): boolean =>
    OTHERS.test(each.text) || ELSE.test(text.slice(each.start + each.text.length))
  const own = names.filter((each) => !isOfOthers(each))
  const others = names.filter((each) => !own.includes(each))
  const places = new Map(own.map((each) => [each, placesOf(each.text, clips)]))
  // "I love the goat. The other three should be wide"
  const [before = ''] = own.length > 0 ? [] : (EARLIER.exec(text.slice(0, others[0]?.start)) ?? [])
  const namedHere = [...[...places.values()].flat(), ...placesMentioned(before, clips)]
  const { touched = [], spokenOf = [], newest = [] } = clips
  const leftBy = (named: number[]): number[] =>
    [...clips.titles.keys()].filter((at) => !named.includes(at))
  // Those that nothing else names, or that the last message didn't change
  const left = [namedHere, touched, spokenOf, newest].filter(({ length }) => length > 0).map(leftBy)
  for (const each of others) {
    const count = countNamed(each.text)
    const isAll = own.length > 0 || touched.length > 0
    const found = count ? left.find(({ length }) => length === count) : isAll ? left[0] : undefined
    places.set(each, found ?? [])
  }
  return places
}

/** "I love the goat one, can it be wide?": what is said next is said of the clips that were named just before. */
const withThose = (parts: Said[]): Said[] =>
  parts.reduce<Said[]>((all, part) => {
    const { read, names, besides } = part
    const isOfThose =
      names.length === 0 &&
      besides.every(isLength) &&
      (read.looks.aspect ?? read.looks.length ?? besides[0]) !== undefined &&
      THOSE.test(read.text) &&
      !ALL.test(read.text) &&
      !REST.test(read.text)
    return [...all, isOfThose ? { ...part, names: all.at(-1)?.names ?? [] } : part]
  }, [])

/** What is to stay out may be a clip that is there: "20 seconds each, but not the goat", "wedding out, pension out" */
function withClipsUnwanted(
  { text, passages, subjects }: Reading,
  clips: PresentPlan,
): MarkedPassage[] {
  const isOut =
    subjects.includes('delete') &&
    !subjects.includes('cut') &&
    passages.some(({ mark }) => mark === 'results')
  return passages.map((each): MarkedPassage => {
    if (each.mark !== 'unwanted') return each
    if (EXCEPT.test(text.slice(0, each.start))) return { ...each, mark: 'kept' }
    const isClip = isOut && placesAbout(each.text, clips).length === 1
    return isClip ? { ...each, mark: 'results' } : each
  })
}

export function namesSaidIn(said: Reading, clips: PresentPlan): NamesSaid {
  const passages = withShapesNamed(said.text, withClipsUnwanted(said, clips), clips).map((each) =>
    isOfClip(each) ? withUse(each, said) : each,
  )
  const parts = partsSaidIn(said, passages, clips).map(withShapeOfGone)
  const names = parts.flatMap((part) => part.names)
  return { parts: withThose(parts), names, places: placesByName(names, said.text, clips) }
}
