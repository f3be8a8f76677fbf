import type { ClipSet } from '@kavrix/service-records'

import { doOverlap } from '../../choosing/index.ts'
import { readingOf, withoutJoin } from '../../requests/index.ts'
import { clipsThat, isMade, type PlannedClip } from '../../runs/brief.ts'
import { arranged } from './clip-set/arranged.ts'
import { presentOf } from './clips-spoken-of/present.ts'
import { isOnlyOfBack } from './clips-wanted/back/clips-called-back.ts'
import { ordersThere } from './clips-wanted/named/orders-there.ts'
import { thereIn } from './clips-wanted/there/stories-known.ts'
import type { Facts } from './facts.ts'
import { changedWish } from './message/changed-wish.ts'
import { joinedPlans } from './open-plan/joined-plans.ts'
import { asChange, newIn, touchedIn } from './open-plan/open-plan.ts'
import { planOfSet } from './open-plan/several-orders.ts'
import { tellsWhich } from './which-told.ts'
import { formOf, type Latest, type Wish } from './wish.ts'

/** An order of a message: it names clips that are there, or wants further ones, or some back */
type Order = {
  text: string
  ids: ClipSet
  isOfNew: boolean
  /** It brings a clip, whether or not it says so: "the letter, and one about the actor" */
  isBringing: boolean
  isOfBack: boolean
}

/** What a message orders, and the clips that it surely takes out */
function ordersIn(there: Wish, text: string, facts: Facts): { orders: Order[]; out: ClipSet } {
  const { said } = changedWish(there, text, facts).latest!
  const { projectIds } = there.results!
  const clips = presentOf(there, facts)
  const { orders, sure } = ordersThere(said, { ids: projectIds, clips })
  return {
    orders: orders.map(({ text: order, named }) => {
      const { acts, subjects, passages } = readingOf(order, clips.present)
      const isCounted = passages.some(({ mark }) => mark === 'further')
      const isOfNew = named.length === 0 && acts.includes('more') && isCounted
      const isBringing =
        isOfNew || (named.length === 0 && passages.some(({ mark }) => mark === 'wanted'))
      const ids = named.map(({ place }) => projectIds[place]!)
      return { text: order, ids, isOfNew, isBringing, isOfBack: subjects.includes('back') }
    }),
    out: [...sure].flatMap(([id, { isOut }]) => (isOut ? id : [])),
  }
}

/** What a settled wish does with the clips that are there */
function planOf(there: Wish, next: Wish): Wish | undefined {
  if (next.isArranged) return planOfSet(there, next)
  const isOpen = next.open === 'changed' || !next.isDone
  return isOpen && next.clips && formOf(next) === 'clips' ? next : undefined
}

/** What a plan does for a single order, and nothing else */
function onlyFor({ shows, ...plan }: Wish, { ids, isOfNew }: Order): Wish {
  const clips = plan.clips!.flatMap((clip): PlannedClip[] => {
    const { projectId } = clip
    if (!projectId) return isOfNew ? [clip] : []
    return [ids.includes(projectId) ? clip : { projectId, becomes: 'kept' }]
  })
  return { ...plan, clips, count: clips.filter(isMade).length, shows: isOfNew ? shows : undefined }
}

/** Whether a plan tells one of the stories already that another one would bring */
const tellsSame = ({ shows = [] }: Wish, other: Wish): boolean =>
  shows.some((told) =>
    other.shows?.some((each) => each.mediaId === told.mediaId && doOverlap(each, told)),
  )

/** A plan together with what one of its orders comes to by itself; nothing where that is nothing */
function withOrder(plan: Wish, there: Wish, own: Wish, order: Order, facts: Facts) {
  if (order.isOfNew && tellsSame(plan, own)) return plan
  const alone = planOf(there, own)
  const added = alone && onlyFor(alone, order)
  return added && touchedIn(added).length + newIn(added) > 0
    ? joinedPlans(plan, added, facts)
    : undefined
}

/** What was left of a message, without the orders that are done since */
const leftOf = (undone: string[], done: string[]): string[] =>
  undone
    .map((text) => withoutJoin(done.reduce((left, order) => left.replace(order, ' '), text)))
    .filter((text) => /\p{L}/u.test(text))

/**
 * Whichever way a message was taken, each of its orders is carried out: one that has left the clips as they are which it
 * names, or has brought none, is read as if it stood alone, and told where that leads to nothing.
 */
export function withEveryOrder(
  earlier: Wish,
  next: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, text: string) => Wish,
): Wish {
  const there = thereIn(earlier)
  const { latest } = next
  if (!there || formOf(there) !== 'clips' || !latest) return next
  if (latest.isOfUnknown || latest.isOfAll || latest.isTogether) return next
  const { orders, out } = ordersIn(there, text, facts)
  const settled = planOf(there, next) ?? (orders.length > 1 && planOfSet(there, there))
  if (!settled) return next
  const touched = touchedIn(settled)
  // "Without the ring one" may speak of what a plan that is open shows.
  const gone = earlier.isDone ? out.filter((id) => !touched.includes(id)) : []
  const made = there.made!.filter((id) => !gone.includes(id))
  let plan =
    gone.length > 0 ? joinedPlans(settled, planOfSet(there, { ...there, made }), facts) : settled
  const hasBack = settled.clips!.some(({ isBack }) => isBack)
  const { present } = presentOf(there, facts)
  const isOfBefore = (at: number): boolean =>
    at > 0 && tellsWhich(orders[at - 1]!.text, orders[at]!.text, present)
  const bringing = orders.filter((order, at) => order.isBringing && !isOfBefore(at)).length
  const isLeft = ({ ids, isOfNew, isOfBack }: Order): boolean =>
    isOfNew
      ? newIn(settled) < Math.max(1, bringing)
      : // The clip that is there of a story may stay beside the old one.
        !(isOfBack && hasBack) &&
        ids.length > 0 &&
        ids.every((id) => !touched.includes(id) && !gone.includes(id))
  const [done, undone]: [Order[], string[]] = [[], []]
  const isWhole = isOnlyOfBack(there, latest.said, facts)
  for (const order of orders.length > 1 && !isWhole ? orders.filter(isLeft) : []) {
    const spokenOf = order.ids.map((id) => there.results!.projectIds.indexOf(id))
    const own = wishAfter({ ...there, spokenOf }, order.text)
    const whole = withOrder(plan, there, own, order, facts)
    if (whole) {
      plan = whole
      done.push(order)
    } else undone.push(withoutJoin(order.text))
  }
  if (plan === settled && undone.length === 0) return next
  const texts = done.map((order) => order.text)
  const left = leftOf(latest.undone ?? [], texts)
  const own: Latest = { ...latest, undone: [...new Set([...left, ...undone])] }
  if (plan === settled) return { ...next, latest: own }
  // Clips that only come back are there at once, and beside anything that is made they wait for it.
  return plan.count === 0
    ? { ...arranged(there, clipsThat(plan, 'kept'), facts), latest: own }
    : { ...plan, latest: next.isArranged ? asChange(own) : own }
}
