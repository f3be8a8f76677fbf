import type { ClipSet } from '@kavrix/service-records'

import { messageLineOf, type Reading } from '../../../requests/index.ts'
import type { PlannedClip } from '../../../runs/brief.ts'
import { standingIn } from '../clips-spoken-of/clip-standing.ts'
import { REST } from '../clips-spoken-of/clips-meant.ts'
import { presentOf, type PresentPlan } from '../clips-spoken-of/present.ts'
import { type NamesSaid, namesSaidIn } from '../clips-wanted/named/names-said.ts'
import { unchanged } from '../clips-wanted/plan-wanted.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { saysGoing } from '../message/giving-way.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import { OTHERS } from '../named-clips/clips-grouped.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { orNone } from '../open-plan/open-plan.ts'
import { clausesIn } from '../open-plan/spared-clips.ts'
import { formOf, type Wish } from '../wish.ts'
import { arranged } from './arranged.ts'
import { setAfter } from './clip-set.ts'

const POINTING = /\b(?:it|this|that|these|those|them|they|all|both|every\w*|nothing|any\w*)\b/i
/** What names no clip in "keep these in the list for now" */
const BESIDES =
  /\b(?:(?:in|on) (?:the|my|our) (?:list|set|project|chat)|(?:where|how) (?:it|they) (?:is|are)|for now|though|anyway)\b/gi
/** "Keep these two, and bin the square one", "swap the others": those that are pointed at are not all. */
const OF_SOME =
  /\b(?:delete|remove|drop|lose|bin|throw|out|rid|away|(?:the|my|all) (?:rest|others?)|every\w* else)\b/i
const NOT = /\b(?:not|never|nothing|don['’]?t)\b/i

/** A message in clauses, with the clips that it names */
type Told = { text: string; clauses: string[]; names: NamesSaid; clips: PresentPlan }

/** The clips that were named last before a clause: "them" */
function placesBefore(clause: string, { text, clauses, names, clips }: Told): number[] {
  const near = clauses.slice(0, clauses.indexOf(clause)).map((each) => {
    const start = text.indexOf(each)
    const own = names.names.filter(
      (name) => name.start >= start && name.start < start + each.length,
    )
    return [...own.flatMap((name) => names.places.get(name)!), ...placesTelling(each, clips)]
  })
  return near.findLast(({ length }) => length > 0) ?? []
}

/** The places of the clips that a clause wants to stay: "but keep these in the list", "the first two stay" */
function placesStaying(clause: string, told: Told): number[] {
  const { text, clips } = told
  const { is, name = '' } = standingIn(clause) ?? {}
  const isOfOthers =
    REST.test(name) || OTHERS.test(name) || (saysGoing(clause) && !NOT.test(clause))
  if (is !== 'left' || isOfOthers) return []
  const words = name.replaceAll(BESIDES, ' ')
  const isPointing = POINTING.test(words) && tellingIn(words).length === 0
  if (!isPointing) return placesNamed(words, { ...clips, meant: undefined })
  const before = placesBefore(clause, told)
  if (before.length > 0) return before
  return OF_SOME.test(text.replace(clause, ' ')) ? [] : [...clips.titles.keys()]
}

/** The clips that are there and would go */
export function goingIn(there: Wish, { isArranged, made = [], clips = [] }: Wish): ClipSet {
  const left = isArranged
    ? made
    : clips.flatMap(({ projectId = '', becomes }) => (becomes === 'replaced' ? [] : projectId))
  return isArranged || clips.length > 0 ? there.made!.filter((id) => !left.includes(id)) : []
}

/** A plan that takes none of these clips out */
export function sparing(plan: Wish, staying: ClipSet): Wish {
  const clips = plan.clips!.map((clip): PlannedClip => {
    const isSpared = clip.becomes === 'replaced' && staying.includes(clip.projectId!)
    return isSpared ? { ...clip, becomes: 'kept' } : clip
  })
  return orNone({ ...plan, clips }, plan.latest!)
}

/** The clauses of a message, each with the places of the clips that it wants to stay */
export function clausesStaying(said: Reading, clips: PresentPlan) {
  const clauses = clausesIn(said.text)
  const told = { text: said.text, clauses, names: namesSaidIn(said, clips), clips }
  return clauses.map((clause) => ({ clause, places: placesStaying(clause, told) }))
}

/**
 * Whoever says that clips are to stay loses none of them, whatever else their message is read as: "two others for the
 * first two, but keep these in the list" only brings two.
 */
export function withStaying(
  there: Wish,
  next: Wish,
  written: string,
  facts: Facts,
  wishAfter: (there: Wish, text: string) => Wish,
): Wish {
  const { isDone, results, sets = [], made = [], successors = {} } = there
  if (!isDone || !results || formOf(there) !== 'clips' || !next.latest) return next
  const going = goingIn(there, next)
  if (going.length === 0) return next
  const { said } = changedWish(there, messageLineOf(written), facts).latest!
  const clauses = clausesStaying(said, presentOf(there, facts))
  const staying = clauses.flatMap(({ places }) => places.map((at) => results.projectIds[at]!))
  const lost = going.filter((id) => staying.includes(id))
  if (lost.length === 0) return next
  if (!next.isArranged) return sparing(next, staying)
  const set = setAfter([...sets, made, next.made!], successors, { back: lost })
  if (new Set(set).symmetricDifference(new Set(made)).size > 0)
    return { ...arranged(there, set, facts), latest: next.latest }
  // What was taken for an order to throw them out may have been one for others.
  const others = clauses.filter(({ places }) => places.length === 0)
  const left = others.map(({ clause }) => clause).join(' ')
  const after = left ? wishAfter(there, left) : next
  return after.isArranged || !after.clips ? unchanged(there, next.latest) : sparing(after, staying)
}
