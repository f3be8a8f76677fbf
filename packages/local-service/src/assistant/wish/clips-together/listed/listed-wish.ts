import type { Aspect } from '@kavrix/service-records'

import { messageLineOf } from '../../../../requests/index.ts'
import { clipsThat, type JoinedClip } from '../../../../runs/brief.ts'
import { wishWith } from '../../clips-wanted/plan-wanted.ts'
import { mostOf } from '../../clips-wanted/shown/look-of-plan.ts'
import type { Entry } from '../../clips-wanted/there/planned-clips.ts'
import type { WishAfter } from '../../each-order.ts'
import type { Facts } from '../../facts.ts'
import { changedWish } from '../../message/changed-wish.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { joinedPlans } from '../../open-plan/joined-plans.ts'
import { planOfSet } from '../../open-plan/several-orders.ts'
import { formOf, type Latest, type Wish } from '../../wish.ts'
import { joinableIn } from '../joinable-clips.ts'
import { around } from '../places-together.ts'
import { shapesWanted } from '../shapes-wanted.ts'
import { lengthIn } from '../stories-together.ts'
import { lengthWanted, saysOldOut } from '../together-wish.ts'
import { clipsListedIn, type Listable } from './clips-listed.ts'
import { LOOK } from './joining-said.ts'
import { namesListedIn } from './names-listed.ts'
import { type JoinOrder, ordersCut } from './orders-cut.ts'

/** "Swap the first and last, and put them all together" tells in which order they come. */
const SWAPPING = /\b(?:swap|switch|flip)\b(?![^.!?]*\b(?:for|with|by|to)\b)/iu

/** A clip that is to be put together, with the order for it */
type Listed = JoinOrder & { joins: JoinedClip[] }

/** What becomes of finished clips by all else that a message says, as if that had been sent alone */
function planBeside(there: Wish, others: string[], facts: Facts, wishAfter: WishAfter) {
  const text = others.join(' ')
  const next = text ? wishAfter(there, text) : there
  const isUnknown = next.latest?.isOfUnknown === true || next.open === 'asked'
  const plan = next.isArranged && !isUnknown ? planOfSet(there, next) : next
  return { next, plan: plan.clips && !isUnknown ? plan : undefined, isUnknown }
}

/** Finished clips as they are once all else is done that a message orders */
function listableIn(there: Wish, next: Wish, plan: Wish | undefined, facts: Facts): Listable {
  const ids = there.results!.projectIds
  const back = next.isArranged ? next.made!.filter((id) => !ids.includes(id)) : []
  const results = back.length > 0 ? facts.resultsOf([...ids, ...back]) : there.results
  const known = joinableIn({ ...there, results }, facts)
  const { clips = [] } = plan ?? {}
  const idsOf = (end: 'changed' | 'replaced'): string[] => clipsThat({ clips }, end)
  const without = (ids: string[]): number[] =>
    known.singles.filter((at) => !ids.includes(known.joins[at]!.projectId!))
  const gone = idsOf('replaced')
  return { ...known, all: without(gone), rest: without([...gone, ...idsOf('changed')]) }
}

function entriesFor({ text, joins }: Listed, known: Listable, there: Wish, facts: Facts): Entry[] {
  const names = namesListedIn(text)
  // "All the upright ones" says nothing of the clip that shows them.
  const { said } = changedWish(there, around(text, names), facts).latest!
  const shapes = joins.flatMap((join): Aspect[] => {
    const at = known.joins.indexOf(join)
    return at < 0 ? [] : [known.shapes[at]!]
  })
  const own = mostOf(shapes) ?? mostOf(there.results!.shapes) ?? '9:16'
  const lasting = lengthWanted(said, joins, there, facts) ?? lengthIn(text)
  return shapesWanted(said, [own]).map((aspect) => ({
    becomes: 'joined',
    joins,
    aspect,
    ...(lasting ? { lasting } : { isAsLong: true }),
  }))
}

/** The finished clips that go once these are put together */
function goneBy(
  { text, isOldGoing, isOnlyLeft, joins }: Listed,
  { rest, joins: known }: Listable,
): string[] {
  const shown = joins.flatMap(({ projectId }) => projectId ?? [])
  const others = rest
    .flatMap((at) => known[at]!.projectId ?? [])
    .filter((id) => !shown.includes(id))
  return [...(isOldGoing || saysOldOut(text) ? shown : []), ...(isOnlyLeft ? others : [])]
}

/** "The duck one is too short, put the bus story behind it" makes one clip of both. */
const LENGTHENED =
  /(?<name>\b(?:the|my|our) [^.,;:!?]{2,40}?) (?:is|was|feels|seems|looks)(?: (?:still|really|way|much|far|a bit|a little))* too short\W+(?:(?:so|and|then|please|maybe|just|can you|could you)\W+)*(?:put|add|stick|attach|append) (?<story>(?:the|my|our|that) [^.,;:!?]+?)(?: right| straight| directly)? (?:behind|after|onto|to) it\b/giu

/** "In one longer video in addition": longer than each of those, and one more than there are */
const LONGER = /\bone (?:long(?:er)? )?(?:clip|video|film)(?: in addition(?=[,.;!?]|$))?/giu

/** "2, 1 and the dress", from somebody who was asked which ones they want put together */
function orderMeant({ order, latest }: Wish, line: string): string {
  const isAsked = order?.subjects.includes('join') && latest?.isOfUnknown
  const names = isAsked ? namesListedIn(line) : []
  const isList = names.length > 1 && !/\p{L}{4}/u.test(around(line, names))
  // Finished clips alone are chosen by their numbers.
  if (!isList || !names.some(({ text }) => tellingIn(text).length > 0)) return line
  return [`one video of ${line}`, ...(LOOK.exec(order!.text) ?? [])].join(', ')
}

/**
 * What a message makes of finished clips that lists some to be put together, perhaps with stories that no clip shows yet:
 * a clip of just these, while all else that it orders is done as if it had been sent alone. Nothing where nobody can tell
 * what it lists.
 */
export function wishOfListed(
  there: Wish,
  text: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  if (!there.isDone || !there.results || formOf(there) !== 'clips' || there.baseProject)
    return undefined
  const line = orderMeant(there, messageLineOf(text))
    .replaceAll(LENGTHENED, 'put $<name> and $<story> together in one video')
    .replaceAll(LONGER, 'one video')
  const { joined, others } = ordersCut(line)
  if (joined.length === 0 || SWAPPING.test(line)) return undefined
  const { next, plan, isUnknown } = planBeside(there, others, facts, wishAfter)
  const known = listableIn(there, next, plan, facts)
  const lists = joined.map((order) => clipsListedIn(order.text, known, facts))
  if (!lists.every((list) => list !== undefined)) return undefined
  const listed = joined.flatMap((order, at) =>
    lists[at]!.map((joins): Listed => ({ ...order, joins })),
  )
  const gone = listed.flatMap((each) => goneBy(each, known))
  const set = there.results.projectIds.map((projectId): Entry => ({
    projectId,
    becomes: gone.includes(projectId) ? 'replaced' : 'kept',
  }))
  const own = changedWish(there, joined.map((each) => each.text).join('. '), facts).latest!
  const latest: Latest = { ...own, ...(isUnknown && { undone: others }) }
  const news = listed.flatMap((each) => entriesFor(each, known, there, facts))
  const together = wishWith({ ...there, clips: undefined }, [...set, ...news], [], latest, facts)
  const whole = plan ? joinedPlans(together, plan, facts) : together
  return { ...whole, isDone: undefined, latest: { ...together.latest!, isTogether: true } }
}
