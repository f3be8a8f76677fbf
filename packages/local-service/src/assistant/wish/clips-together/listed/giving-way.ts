import type { JoinedClip } from '../../../../runs/brief.ts'
import { isJoined } from '../../../../runs/record/taken.ts'
import { isPlanned } from '../../clips-wanted/shown/look-of-plan.ts'
import type { Entry } from '../../clips-wanted/there/planned-clips.ts'
import type { Wish } from '../../wish.ts'
import { isAmong } from '../planned-entries.ts'
import { isSame } from '../stories-found.ts'
import type { Listable } from './clips-listed.ts'
import type { JoinOrder } from './join-order.ts'

/** A clip that is to be put together, with the order for it */
export type Listed = JoinOrder & { joins: JoinedClip[] }

const REFUSING = /^\W*(?:no+|nope|not|wrong|actually)\b/i
/** "And the other two in another one" */
const ADDING =
  /^\W*(?:(?:oh|ok|okay|great|perfect|lovely|now)\W+)*(?:and|also|plus)\b|\b(?:also|too|as well|another|one more|in addition)\b/i

/** Whether a clip of an open plan gives way to new ones that are put together */
export function givesWay(entry: Entry, earlier: Wish, news: Entry[], text: string): boolean {
  if (earlier.isDone || !earlier.goal) return false
  // "Now the teaser", where that is planned already
  const isSameKind = news.some(
    ({ compilation, joins }) =>
      compilation !== undefined &&
      compilation === entry.compilation &&
      !joins!.some(({ isOther }) => isOther),
  )
  if (isSameKind) return true
  // A teaser has a few lines of a story, which stays a clip of its own.
  const whole = news.filter(({ compilation }) => !compilation || entry.joins)
  const joins = whole.flatMap((each) => each.joins!)
  if (!entry.joins) return isPlanned(entry, earlier) && isAmong(entry, joins)
  const isShared = entry.joins.some((own) =>
    joins.some((each) => each === own || (own.parts.length > 0 && isSame(own, each))),
  )
  return REFUSING.test(text) || (isShared && !ADDING.test(text))
}

const FOR_IT =
  /\b(?:replace|swap|switch|exchange) (?<name>[^.,;!?]+?) (?:with|for|by) (?:it|(?:that|this)(?: one| clip| video)?|the new one)(?=\W*$|[.,;!?])/iu

/** "Replace the second clip with it": behind an order for a clip that is put together, that one comes for it, and no other. */
export const withGoneForIt = (order: string): string => order.replace(FOR_IT, 'drop $<name>')

/** The finished clips that go once these are put together */
export function goneBy(
  { isOldGoing, areSinglesGoing, isOnlyLeft, isInPlace, joins }: Listed,
  { rest, joins: known, names: { within = [] } }: Listable,
): string[] {
  const shown = joins.flatMap(({ projectId }) => projectId ?? [])
  const others = rest
    .flatMap((at) => known[at]!.projectId ?? [])
    .filter((id) => !shown.includes(id))
  // Of two trailers in one, each was a single one itself.
  const isOfSingles = areSinglesGoing && !joins.every(({ parts }) => isJoined(parts))
  const singles = isOfSingles ? within.flatMap((at) => known[at]!.projectId ?? []) : []
  return [
    ...(isOldGoing ? shown : shown.slice(0, isInPlace ? 1 : 0)),
    ...singles,
    ...(isOnlyLeft ? others : []),
  ]
}
