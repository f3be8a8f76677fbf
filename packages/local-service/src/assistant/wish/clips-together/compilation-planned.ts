import type { Compilation } from '@kavrix/service-records'

import { isLength, lengthToldIn, shapeOfPlace } from '../../../requests/index.ts'
import { isMade } from '../../../runs/brief.ts'
import { wishWith } from '../clips-wanted/plan-wanted.ts'
import { lastingAfter } from '../clips-wanted/shown/changes-wanted.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import type { WishAfter } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { GOING } from '../message/planned-clips.ts'
import type { Latest, Wish } from '../wish.ts'
import { ofKindCalled, withCompilationsCalled } from './compilations.ts'
import { entriesOf } from './planned-entries.ts'
import { shapesWanted } from './shapes-wanted.ts'

/** "The trailer is boring, take other stories" */
const OTHERS = /\b(?:other|different|new) (?:stories|moments|scenes|lines|bits|parts)\b/i
/** "Only the trailer" */
const ONLY = /^\W*(?:(?:no|sorry|actually|ok)\W+)*(?:only|just) it\W*$/i
const CLAUSE = /(?<=[.!?;,])\s+|\s+(?=(?:and|but|plus)\s)/i
const OUT_OF = /\b(?:of|from|in) it\b/i
const REFUSED = /\b(?:no|without|forget(?: about)?|skip|leave out) it\b/i

/** Said of other clips, too */
const SEVERAL = /\b(?:all|both|every\w*|each|others?|them|these|those|clips|videos|ones?)\b/i
const POLITE = /\b(?:please|pls|thanks?|thank you|okay|and|but|plus)\b/gi

/** The places of those clips of a plan that a clause names so, and the clause with "it" for them */
export function namedIn(clause: string, kinds: (Compilation | undefined)[]) {
  let places: number[] = []
  const said = withCompilationsCalled(clause.replace(/\bno (?=\p{L})/iu, 'no the '), (kind) => {
    places = ofKindCalled(kind, kinds)
    return places.length > 0 ? 'it' : undefined
  })
  return { places, said: places.length > 0 ? said : clause }
}

/** Whether a part of a message only says how something is to look */
export function isOfLook(clause: string, plan: Wish, facts: Facts): boolean {
  const { passages, looks } = changedWish(plan, clause, facts).latest!.said
  const isTold = (looks.aspect ?? looks.length ?? shapeOfPlace(clause)) !== undefined
  return passages.every(isLength) && (isTold || passages.length > 0)
}

/** Such a clip in the shapes and the length that a message wants */
function asWanted(clip: Entry, shapes: Entry[], { said }: Latest, plan: Wish, facts: Facts) {
  const { joins = [], lasting: before } = clip
  const parts = joins.flatMap((each) => each.parts)
  const shownMs = parts.reduce((sum, part) => sum + part.endMs - part.startMs, 0)
  const lengthMs = (before && lengthToldIn(before)?.bestMs) || shownMs
  const extent = said.looks.length === 'more' ? 'longer' : 'lasting'
  const lasting = lastingAfter(said, extent, lengthMs, plan, facts, true) ?? before
  const own = shapes.flatMap(({ aspect }) => aspect ?? [])
  return shapesWanted(said, own).map((aspect): Entry => ({
    ...clip,
    aspect,
    ...(lasting && { lasting, isAsLong: undefined }),
  }))
}

const latestOf = (text: string, plan: Wish, facts: Facts): Latest =>
  changedWish(plan, text, facts).latest!

/** Such a clip with as many other stories in the places of those that it was to show */
function withOthers(clip: Entry): Entry {
  const { joins = [] } = clip
  const without = joins.flatMap((each) => [...(each.without ?? []), ...each.parts])
  const count = joins.reduce((sum, { sought = 1 }) => sum + sought, 0)
  return { ...clip, joins: [{ title: '', parts: [], sought: count, without }] }
}

/**
 * "The teaser wide", "no trailer after all": what a message says of such a clip that an open plan makes beside others,
 * with whatever else it orders. Nothing where it speaks of what that shows.
 */
export function wishOfPlannedCompilation(
  plan: Wish,
  line: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const entries = plan.isDone ? [] : entriesOf(plan)
  const kinds = entries.map(({ compilation }) => compilation)
  if (!kinds.some(Boolean)) return undefined
  const clauses = line.split(CLAUSE)
  const made = entries.flatMap((each, place) => (isMade(each) ? place : []))
  // "Make it 10 seconds", where nothing else is planned
  const only = made.length === 1 && !SEVERAL.test(line) ? made : []
  const named = clauses.map((clause, place) => {
    const own = namedIn(clause, kinds)
    return own.places.length > 0 || place > 0 ? own : { ...own, places: only }
  })
  const at = named.findIndex(({ places }) => places.length > 0)
  if (at < 0) return undefined
  const { places, said } = named[at]!
  // "Take the dog out of it" leaves the rest.
  if (ONLY.test(said)) {
    const left = entries.filter((each, place) => !isMade(each) || places.includes(place))
    return wishWith({ ...plan, clips: undefined }, left, [], latestOf(said, plan, facts), facts)
  }
  if (OTHERS.test(line)) {
    const next = entries.map((each, place) => (places.includes(place) ? withOthers(each) : each))
    return wishWith({ ...plan, clips: undefined }, next, [], latestOf(line, plan, facts), facts)
  }
  const isOut = REFUSED.test(said) || (GOING.test(said) && !OUT_OF.test(said))
  if (!isOut && !isOfLook(said, plan, facts)) return undefined
  const isNext = (clause: string, place: number): boolean =>
    place > at && (named[place]!.places.length > 0 || !isOfLook(clause, plan, facts))
  const next = clauses.findIndex(isNext)
  const end = next < 0 ? clauses.length : next
  const text = [said, ...clauses.slice(at + 1, end)].join(' ')
  const latest = latestOf(text, plan, facts)
  const [first] = places as [number]
  const shapes = places.map((place) => entries[place]!)
  const news = isOut ? [] : asWanted(entries[first]!, shapes, latest, plan, facts)
  const left = entries.flatMap((each, place) =>
    place === first ? news : places.includes(place) ? [] : each,
  )
  if (left.length === 0) return undefined
  const changed = wishWith({ ...plan, clips: undefined }, left, [], latest, facts)
  const others = [...clauses.slice(0, at), ...clauses.slice(end)].join(' ')
  if (!/\p{L}{3}/u.test(others.replaceAll(POLITE, ''))) return changed
  return wishOfPlannedCompilation(changed, others, facts, wishAfter) ?? wishAfter(changed, others)
}
