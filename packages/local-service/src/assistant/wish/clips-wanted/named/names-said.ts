import { wordsIn } from '../../../../english/words.ts'
import {
  countNamed,
  isLength,
  type MarkedPassage,
  type Reading,
  shapeOfUse,
} from '../../../../requests/index.ts'
import { REST, speaksOfAll } from '../../clips-spoken-of/clips-meant.ts'
import { EXCEPT } from '../../clips-spoken-of/clips-spoken-of.ts'
import type { PresentPlan } from '../../clips-spoken-of/present.ts'
import { isOfOldAt } from '../../finished-clips/versions-kept.ts'
import { isOfClip } from '../../marked.ts'
import { aboutIn, placesAbout, placesCalled, placesTelling } from '../../named-clips/clips-about.ts'
import { OTHERS, SINGLE } from '../../named-clips/clips-grouped.ts'
import { namesNone, namesPlace, piecesOf, placesNamed } from '../../named-clips/named-clips.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { withCounted } from './counted-names.ts'
import { withExceptions } from './exceptions.ts'
import { partsSaidIn, type Said } from './parts-said.ts'
import { withShapeOfGone, withShapesNamed } from './shapes-named.ts'
import { ITS_PLACE } from './sure-changes.ts'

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

const withUse = (name: MarkedPassage, said: Reading, clips: PresentPlan): MarkedPassage => {
  const [use = ''] = USE.exec(said.text.slice(name.start + name.text.length)) ?? []
  const shape = shapeOfUse(use)
  // "The goat for phones, too" wants it for them, where it is only there in another shape.
  const isThere = (): boolean =>
    tellingIn(name.text).length === 0 ||
    placesNamed(name.text, clips).some((at) => clips.shapes?.[at] === shape)
  return shape && isThere() ? { ...name, text: name.text + use } : name
}

const OF_ONE = /\w (?:one|clip|video|story)$/i

/** Nobody means three clips, or one, who speaks of two. */
function placesOf(words: string, clips: PresentPlan): number[] {
  const places = placesNamed(words, clips)
  // "Both dog clips and the cat" are three.
  if (namesPlace(words) || piecesOf(words).length > 1) return places
  // "The two brothers one" is one, and "the single ones" are several.
  const named = OF_ONE.test(words) ? 1 : countNamed(words.replace(SINGLE, ''))
  const count = BOTH.test(words) ? 2 : (named ?? places.length)
  return places.length === count ? places : []
}

/** "Leave the dune alone" is said of it in each shape. */
function placesSaid({ mark, text }: MarkedPassage, clips: PresentPlan): number[] {
  const places = placesOf(text, clips)
  return mark === 'kept' && places.length === 0 ? placesAbout(text, clips) : places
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
  const telling = own.filter((each) => !namesNone(each.text))
  const places = new Map(telling.map((each) => [each, placesSaid(each, clips)]))
  // "The first and the last drag, make those two shorter"
  const told = [...new Set([...places.values()].flat())]
  for (const each of own.filter((name) => !telling.includes(name))) {
    const isOfTold = told.length > 0 && (countNamed(each.text) ?? told.length) === told.length
    places.set(each, isOfTold ? told : placesOf(each.text, clips))
  }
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

/** "15 seconds each" tells how long those are to be that are named. */
export const OF_EACH = /\beach\b(?! (?:of|one|clip|video))/gi

/** "The cow, the raft n" */
const GOING_ON = /(?:\b(?:and|n|plus)|&)\W*$/i

const BETWEEN = /^(?:and|n|plus|the|ones?)$/i

/** "Cow raft n": a text of nothing but names, whatever it seems to do */
const isList = (text: string, count: number): boolean =>
  wordsIn(text).filter((word) => !BETWEEN.test(word)).length <= count

/** Whether it only tells which clips are meant: "the goat one and the new one", "the goat one drags a bit" */
function isOnlyNaming({ read, names, besides }: Said): boolean {
  const { text, acts, subjects, looks } = read
  const isOfClips = names.length > 0 && names.every(({ mark }) => mark === 'results')
  const isOpen =
    acts.every((act) => act === 'change' || act === 'tool') &&
    subjects.length === 0 &&
    (looks.aspect ?? looks.length ?? looks.level) === undefined
  return isOfClips && besides.length === 0 && (isOpen || isList(text, names.length))
}

/** What begins so goes on with a list of names. */
const JOINED = /^\W*(?:and|n|&|plus)\b/i

/** Whether a part says of clips how they are to look, and of these alone */
function isOfLook({ read: { looks }, besides }: Said): boolean {
  const isSaid = (looks.aspect ?? looks.length ?? besides[0]) !== undefined
  return isSaid && besides.every(isLength)
}

/** "And the strudel? Vertical": a question that only names a clip is followed by what is wanted of it. */
const isAskingFor = (before: Said): boolean =>
  isOnlyNaming(before) && /\?\s*$/.test(before.read.text)

/** Whether a part speaks of those that were named just before: "can it be wide?", "15 seconds each" */
function isOfThose(part: Said, before: Said, places: NamesSaid['places']): boolean {
  const { text } = part.read
  const count = before.names.reduce((sum, each) => sum + (places.get(each)?.length ?? 0), 0)
  const left = count > 1 ? text.replace(OF_EACH, ' ') : text
  const isPointing = THOSE.test(text) || left !== text || isAskingFor(before)
  return part.names.length === 0 && isPointing && !speaksOfAll(left) && !REST.test(left)
}

/** What is said next is said of the clips that were named just before, too: "I love the goat one, can it be wide?" */
const withThose = (parts: Said[], places: NamesSaid['places']): Said[] =>
  parts.reduce<Said[]>((all, part) => {
    const before = all.at(-1)
    if (before && part.names.length === 0 && ITS_PLACE.test(part.read.text))
      return [...all.slice(0, -1), { ...part, names: before.names }]
    if (!before || !isOfLook(part)) return [...all, part]
    const isJoined =
      part.names.length > 0 &&
      isOnlyNaming(before) &&
      (JOINED.test(part.read.text) || GOING_ON.test(before.read.text))
    if (!isJoined && !isOfThose(part, before, places)) return [...all, part]
    const whole = { ...part, names: [...before.names, ...part.names] }
    // Where nothing else was said of them, there is a single order.
    return [...(isOnlyNaming(before) ? all.slice(0, -1) : all), whole]
  }, [])

/** "Take out the soup of the day", where a single clip is called so */
const isTitle = (words: string, clips: PresentPlan): boolean =>
  tellingIn(words).length > 1 && placesCalled(words, clips).length === 1

/** What is to stay out may be a clip that is there: "20 seconds each, but not the goat", "wedding out, pension out" */
function withClipsUnwanted(
  { text, acts, passages, subjects }: Reading,
  clips: PresentPlan,
): MarkedPassage[] {
  const isOut =
    subjects.includes('delete') &&
    !subjects.includes('cut') &&
    passages.some(({ mark }) => mark === 'results')
  return passages.map((each): MarkedPassage => {
    if (each.mark !== 'unwanted') return each
    if (EXCEPT.test(text.slice(0, each.start))) return { ...each, mark: 'kept' }
    const isClip =
      (isOut && placesAbout(each.text, clips).length === 1) ||
      (acts.includes('tool') && isTitle(each.text, clips))
    return isClip ? { ...each, mark: 'results' } : each
  })
}

/** "The first two wide, too, but I still need the upright ones": old versions that stay are none that is meant. */
function withOldKept(passages: MarkedPassage[], { text, looks }: Reading): MarkedPassage[] {
  const isOfOld = (each: MarkedPassage): boolean => isOfClip(each) && isOfOldAt(text, each.start)
  const isOfOthers = passages.some((each) => isOfClip(each) && !isOfOld(each))
  if (!looks.aspect || !isOfOthers) return passages
  return passages.map((each) => (isOfOld(each) ? { ...each, mark: 'kept' } : each))
}

const INSIDE = /\b(?:punch ?lines?|endings?|jokes?|points?|last (?:lines?|words?|sentences?))$/i

/** "Keep the punchlines" names no clip, but what each of them has. */
const isInside = ({ mark, text }: MarkedPassage, clips: PresentPlan): boolean =>
  mark === 'kept' && INSIDE.test(text) && placesTelling(text, clips).length === 0

/** "The bucket was a mistake, grandma back in its place": "its" is the clip that was to go, or was mentioned before. */
function withIts(
  part: Said,
  before: Said | undefined,
  places: NamesSaid['places'],
  clips: PresentPlan,
): Said {
  const { text } = part.read
  const { 0: words = '', index = 0 } = ITS_PLACE.exec(text) ?? {}
  if (!words || part.names.some((each) => places.get(each)!.length > 0)) return part
  const [said = ''] = /^.*[,.;!?](?=\s)/s.exec(text.slice(0, index)) ?? []
  const isOut = before?.read.subjects.includes('delete')
  const going = isOut ? before!.names.flatMap((each) => places.get(each) ?? []) : []
  const mentioned = going.length > 0 ? going : placesMentioned(said, clips)
  if (mentioned.length !== 1) return part
  const its: MarkedPassage = {
    mark: 'results',
    text: 'it',
    start: index,
    likelihood: 1,
    contrary: 0,
  }
  places.set(its, mentioned)
  return { ...part, names: [...part.names, its] }
}

export function namesSaidIn(said: Reading, clips: PresentPlan): NamesSaid {
  const known = withExceptions(withClipsUnwanted(said, clips), said.text, clips)
  const marked = withShapesNamed(said.text, known, clips)
  const passages = withOldKept(withCounted(marked, said), said)
    .filter((each) => !isInside(each, clips))
    .map((each) => (isOfClip(each) ? withUse(each, said, clips) : each))
  const parts = partsSaidIn(said, passages, clips).map(withShapeOfGone)
  const names = parts.flatMap((part) => part.names)
  const places = placesByName(names, said.text, clips)
  const those = withThose(parts, places)
  return {
    parts: those.map((part, at) => withIts(part, those[at - 1], places, clips)),
    names,
    places,
  }
}
