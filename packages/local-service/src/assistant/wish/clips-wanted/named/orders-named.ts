import type { Fate } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import { wordsIn } from '../../../../english/words.ts'
import { isLength, type MarkedPassage, type Reading, shapeIn } from '../../../../requests/index.ts'
import { REST, speaksOfAll } from '../../clips-spoken-of/clips-meant.ts'
import { EXCEPT, isKept } from '../../clips-spoken-of/clips-spoken-of.ts'
import type { PresentPlan } from '../../clips-spoken-of/present.ts'
import type { NamedClips } from '../../named-clips/clip-names.ts'
import { isOfSeveral, placesAbout, placesTelling } from '../../named-clips/clips-about.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { type NamesSaid, OF_EACH } from './names-said.ts'
import type { Said } from './parts-said.ts'
import {
  extentOf,
  type FurtherVersion,
  furtherVersionOf,
  type SureChange,
  sureChangeOf,
} from './sure-changes.ts'

const BOTH = /\bboth\b/i
const LEFT = /\bwhat(?:['’]s| is) left\b|\bevery\w* else\b/i

/** "His daughter is in it, please take her out": a clip is "it". */
const PERSON_OUT = /\b(?:him|her|them)\b[^.!?]* out\b|\bout\b[^.!?]* (?:him|her|them)\b/i

/** The one clip that tells of somebody who is to be taken out of it */
function placeOfPerson({ read, names, besides }: Said, clips: PresentPlan): number[] {
  const [person, ...others] = besides.filter(({ mark }) => mark === 'unwanted')
  if (!person || others.length + names.length > 0 || !PERSON_OUT.test(read.text)) return []
  const places = placesAbout(person.text, clips)
  return places.length === 1 ? places : []
}

/** "No, without the greeting": what a correction of a plan refuses is a clip that is there, if only one tells of it. */
export function refusedIn({ read, names, besides }: Said, clips: PresentPlan): number[] {
  const refused = besides.filter(({ mark }) => mark === 'unwanted')
  const isOfClips = clips.touched !== undefined && !read.subjects.includes('cut')
  if (!isOfClips || names.length + besides.length > refused.length || /\bnot\b/i.test(read.text))
    return []
  const places = refused.map(({ text }) => placesAbout(text, clips))
  return places.every(({ length }) => length === 1) ? places.flat() : []
}

/** Whether a clip that somebody says this of stays, and changes */
function fateOf({ read, besides }: Said, own?: Aspect): Fate | undefined {
  const { acts, subjects, looks } = read
  if (acts.includes('others') || acts.includes('more') || subjects.includes('delete'))
    return undefined
  const isOfShape = looks.aspect !== undefined && looks.aspect !== 'own' && looks.aspect !== own
  return isOfShape || looks.length !== undefined || besides.some(isLength) ? 'changes' : undefined
}

/** Whether a single name surely means the clip that tells most of it: "soldering" is said in several. */
export function isClear(words: string, place: number, clips: NamedClips): boolean {
  if (tellingIn(words).length === 0 || isOfSeveral(words)) return true
  const likenesses =
    clips.meant?.(
      wordsIn(words)
        .filter((word) => tellingIn(word).length > 0)
        .join(' '),
    ) ?? []
  const shape = shapeIn(words)
  return placesTelling(words, clips).every(
    (at) =>
      likenesses[at] === undefined ||
      likenesses[at] <= likenesses[place]! ||
      (shape && clips.shapes?.[at] !== shape),
  )
}

/** What a message surely makes of a clip, or else what is known of that */
export type Named = {
  place: number
  change?: SureChange
  fate?: Fate
  further?: FurtherVersion
  /** The order, where it tells how long the clip is to be */
  length?: Reading
}

/** What an order says of clips, and whether it may mean any others, too */
export type Order = { text: string; named: Named[]; isOfAny: boolean }

/** Whether something is ordered of clips that nothing names */
const isOfUnnamed = ({ names, besides, read: { looks } }: Said): boolean =>
  names.length === 0 &&
  // "Leave out the bit about my aunt"
  (besides.some(({ mark }) => mark === 'unwanted') ||
    (besides.every(isLength) && (looks.aspect ?? looks.length) !== undefined))

/** But not "a short one for them" and "they can only play 20 seconds", which are people */
export const THEM =
  /(?<!\b(?:for|to|with|by|from) )\b(?:them|these|those)\b|\bthey(?:['’]re| (?:\p{L}+ ){0,3}(?:are|were|be|look|stay|last|drag))\b/iu

/** What is said of all clips, or of all that nothing else names: none where it isn't sure what becomes of these */
function namedTogether(
  part: Said,
  { left, kept }: { left: number[]; kept: number[] },
  clips: PresentPlan,
): Named[] {
  const { text, looks, subjects } = part.read
  const all = [...clips.titles.keys()].filter((at) => !kept.includes(at))
  // Several that came last may be "them", too.
  const isOfThem = THEM.test(text) && (clips.newest ?? []).length < 2 && !clips.touched
  const isOfAll = speaksOfAll(text) || isOfThem || (BOTH.test(text) && clips.titles.length === 2)
  const among = REST.test(text) || LEFT.test(text) ? left : isOfAll ? all : []
  // "Everything wide a bit shorter" may mean only those that are.
  const isOfBoth = looks.aspect !== undefined && (looks.length ?? part.besides[0]) !== undefined
  if (isOfBoth || subjects.includes('delete')) return []
  return among.flatMap((place) => {
    const change = sureChangeOf(part, clips.shapes?.[place])
    return change ? { place, change } : []
  })
}

/** "Lose the van one, I want the goat back instead": what comes back is none of those that go, whichever is like it. */
function isComingBack({ text }: Reading, { read }: Said, name: MarkedPassage): boolean {
  const { subjects } = read
  if (!subjects.includes('back') || !subjects.includes('delete')) return false
  const behind = text.slice(name.start + name.text.length)
  return /\bback $/i.test(text.slice(0, name.start)) || /^(?: (?:one|clip))? back\b/i.test(behind)
}

export function orderIn(
  part: Said,
  said: Reading,
  places: NamesSaid['places'],
  clips: PresentPlan,
): Order {
  const { text } = part.read
  const own = part.names.filter((each) => !isKept(said, each) && !isComingBack(said, part, each))
  const spared = part.names
    .filter((each) => EXCEPT.test(said.text.slice(0, each.start)))
    .flatMap((each) => places.get(each)!)
  const named = own.flatMap((each) =>
    places
      .get(each)!
      .filter((place) => !spared.includes(place))
      .map((place): Named => {
        const shape = clips.shapes?.[place]
        // A plan may give a clip that is there another shape: who corrects that names the one that it has.
        const isPlanned = clips.touched?.includes(place) && place < (clips.present.count ?? 0)
        const change = sureChangeOf(part, isPlanned ? undefined : shape)
        // What goes by mistake is missed most.
        const isSure = !change?.isOut || isClear(each.text, place, clips)
        return {
          place,
          fate: fateOf(part, shape),
          further: furtherVersionOf(part, shape),
          length: extentOf(part) && part.read,
          change: isSure ? change : undefined,
        }
      }),
  )
  const ofPerson = placeOfPerson(part, clips).map((place): Named => ({ place, fate: 'changes' }))
  if (ofPerson.length > 0) return { text, named: ofPerson, isOfAny: false }
  const refused = refusedIn(part, clips).map((place): Named => ({
    place,
    change: { isOut: true, read: part.read },
  }))
  if (refused.length > 0) return { text, named: refused, isOfAny: false }
  const namedHere = [...places.values()].flat()
  // "Everything else" of a plan is all that this leaves as it is.
  const apart = namedHere.length > 0 ? namedHere : (clips.touched ?? [])
  const others = [...clips.titles.keys()].filter((at) => !apart.includes(at))
  const kept = part.names.filter((each) => isKept(said, each)).flatMap((each) => places.get(each)!)
  const together = own.length > 0 ? [] : namedTogether(part, { left: others, kept }, clips)
  if (together.length > 0) return { text, named: together, isOfAny: false }
  const besides = part.names.reduce(
    (left, each) => left.replace(each.text, ' '),
    text.replace(OF_EACH, ' '),
  )
  const isUnknown = part.names.some((each) => places.get(each)!.length === 0)
  return {
    text,
    named,
    isOfAny: isUnknown || speaksOfAll(besides) || REST.test(besides) || isOfUnnamed(part),
  }
}
