import { successorIn } from '@kavrix/service-records'

import {
  type Present,
  type Reading,
  readingOf,
  SHAPE,
  withoutJoin,
} from '../../../requests/index.ts'
import { clipsThat, type PlannedClip } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { arranged, ofUnknown } from '../clip-set/arranged.ts'
import { ALL, REST } from '../clips-spoken-of/clips-meant.ts'
import { isKept } from '../clips-spoken-of/clips-spoken-of.ts'
import { POINTING } from '../clips-spoken-of/mentioned-clips.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { saysGoing } from '../message/giving-way.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { type Latest, wantsOthers, type Wish } from '../wish.ts'
import { joinedPlans } from './joined-plans.ts'

/** What comes back into the set, or is taken out: nothing stands in its place but what comes next. */
export function planOfSet(there: Wish, { made = [], latest }: Wish): Wish {
  const before = there.made!
  const after = made.map((projectId): PlannedClip => {
    return { projectId, becomes: 'kept', ...(!before.includes(projectId) && { isBack: true }) }
  })
  const clips = before.reduce((all, projectId, at) => {
    if (made.includes(projectId)) return all
    const next = all.findIndex((clip) => clip.projectId === before[at - 1]) + 1
    return all.toSpliced(next, 0, { projectId, becomes: 'replaced' })
  }, after)
  return { ...there, latest, clips, count: 0, before: there, from: there, open: 'changed' }
}

/** What tells one version of a clip from another, and from no other clip */
const COMPARED = new RegExp(
  String.raw`\bthe (?:short|long|old|new|other|${SHAPE})(?:er)? (?:one|version|clip)\b(?! (?:about|with|where|of))(?!.*\bback\b)`,
  'i',
)

/** "Lose the one with the cat and the one about tea" is one order, however many clips it names. */
const isOnlyOut = ({ acts, subjects, passages, looks }: Reading): boolean =>
  (looks.aspect ?? looks.length ?? looks.level) === undefined &&
  acts.every((act) => act === 'tool') &&
  subjects.every((subject) => subject === 'delete') &&
  passages.length > 1 &&
  passages.every(({ mark }) => mark === 'results')

const withoutNew = (plan: Wish): Wish => ({
  ...plan,
  clips: plan.clips!.filter(({ becomes }) => becomes !== 'new'),
  count: clipsThat(plan, 'changed').length,
})

/** What an order does behind another one, where it names no clip itself. */
function behind(before: Wish, next: Wish): Wish {
  const { acts, said } = next.latest!
  // "And get me two new ones" leaves all others as they are; "as a square and a wide one" wants none.
  if (wantsOthers({ acts }) && (said.passages.length > 0 || !said.looks.aspect)) {
    const clips = next.clips!.map((clip): PlannedClip => ({ ...clip, becomes: 'kept' }))
    return { ...next, clips }
  }
  // "The second one square and wide"
  const { aspect } = said.looks
  if (!aspect || aspect === 'own' || ALL.test(said.text) || REST.test(said.text)) return next
  const clips = before.clips!.map((clip): PlannedClip => {
    return clip.becomes === 'changed' ? { ...clip, aspect, isBeside: true } : clip
  })
  return { ...before, clips, latest: { ...next.latest!, spoken: before.latest!.spoken } }
}

/** "In all three shapes": the one that a clip has is there already. */
function withoutShown(plan: Wish, { results }: Wish): Wish {
  const isShown = ({ projectId = '', isBeside, isAsLong, aspect }: PlannedClip) =>
    isBeside &&
    isAsLong &&
    results!.shapes[results!.projectIds.indexOf(projectId)] === (aspect ?? plan.aspect)
  const clips = plan.clips!.filter((clip) => !isShown(clip))
  return { ...plan, clips, count: plan.count! - plan.clips!.length + clips.length }
}

/** "1 and 2: approved. 3: replace": whatever the orders are read as, what is to stay does. */
function withKept(plan: Wish, there: Wish, said: Reading, facts: Facts): Wish {
  const clips = presentOf(there, facts)
  const kept = said.passages
    .filter((each) => isKept(said, each))
    .flatMap(({ text }) => placesNamed(text, clips).map((at) => there.results!.projectIds[at]))
  const isStaying = ({ projectId, becomes }: PlannedClip): boolean =>
    becomes === 'replaced' && kept.includes(projectId)
  return {
    ...plan,
    clips: plan.clips!.map((clip) => (isStaying(clip) ? { ...clip, becomes: 'kept' } : clip)),
  }
}

/** "That one can be longer", "not the one where it snaps": nothing of it takes a clip away that is there. */
function isOfNewOne(order: string, present: Present): boolean {
  const { acts, subjects, passages, looks } = readingOf(order, present)
  const isOut = acts.includes('others') || subjects.includes('delete')
  if (isOut) return !looks.aspect && !saysGoing(order)
  return passages.length > 0 && passages.every(({ text }) => POINTING.test(text))
}

/** What is said of a new clip belongs to the order for it, and speaks of none that is there. */
export const withFurther = (orders: string[], present: Present): string[] =>
  orders.reduce<string[]>((all, order) => {
    const place = all.findLastIndex((each) => readingOf(each, present).passages.length > 0)
    const isNew = place >= 0 && readingOf(all[place]!, present).acts.includes('more')
    if (!isNew || !isOfNewOne(order, present)) return [...all, order]
    const whole = [...all.slice(place), order].map((each) => each.trim()).join(' ')
    return [...all.slice(0, place), whole]
  }, [])

/** What an order comes to without any others */
type WishAfter = (earlier: Wish, order: string) => Wish

/** "The long one back, and bin the short one": what came for one that comes back is known by that. */
function withCounterpart(orders: string[], there: Wish, wishAfter: WishAfter): string[] {
  const made = there.made!
  const counterparts = orders.flatMap((order) => {
    const next = wishAfter(there, order)
    const back = next.isArranged ? next.made!.filter((id) => !made.includes(id)) : []
    return back.flatMap((id) => successorIn(made, there.successors ?? {}, id) ?? [])
  })
  const [id, ...others] = counterparts
  if (id === undefined || others.length > 0) return orders
  const number = there.results!.projectIds.indexOf(id) + 1
  return orders.map((order) => order.replace(COMPARED, filled(REPLIES.which.name, { number })))
}

/** Whether an order leads to a plan for clips that are there */
function isPlanned({ open, clips, latest }: Wish, isArranged: boolean): boolean {
  const { isChange, said, acts } = latest!
  // "Bigger captions on all of them" is done by hand.
  const isIdle = !isChange && !said.looks.aspect && !said.looks.level && !wantsOthers({ acts })
  if (open !== 'changed' || !clips || (isIdle && !isArranged)) return false
  // "I keep one and three, and the middle one wide"
  return said.passages.length === 0 || said.passages.some((each) => !isKept(said, each))
}

/** The plans of several orders with that of the next one, which may go on with what the last one names */
function withNext(plans: Wish[], own: Wish, order: string): Wish[] {
  const before = plans.at(-1)
  const { said, spoken, acts } = own.latest!
  // "The second one square and wide" names it once.
  const isNamed = said.passages.some(({ mark }) => /results|kept|some|count/.test(mark))
  if (!before || (spoken.isOfSome && isNamed)) return [...plans, own]
  // "The third is dull, get me another", but "the first one shorter, and another one"
  const isSame = acts.includes('others') && clipsThat(before, 'replaced').length > 0
  const left = isSame ? [...plans.slice(0, -1), withoutNew(before)] : plans
  // "One more, and then all of them square"
  const { aspect } = ALL.test(order) ? said.looks : {}
  const earlier = aspect ? left.map((plan) => ({ ...plan, aspect })) : left
  return [...earlier, behind(before, own)]
}

/** What a message does that holds several orders, with those of which nobody can tell what they mean */
export function latestOf(latest: Latest, read: Latest[], undone: string[]): Latest {
  const acts = [...new Set(read.flatMap((each) => each.acts))]
  const subjects = [...new Set(read.flatMap(({ said }) => said.subjects))]
  const places = [...new Set(read.flatMap(({ spoken }) => spoken.places))]
  return {
    ...latest,
    acts,
    said: { ...latest.said, acts, subjects },
    spoken: { isOfSome: places.length > 0, places, count: places.length },
    isByHand: false,
    isChange: true,
    doubted: [],
    missed: undefined,
    inDoubt: undefined,
    undone,
  }
}

/**
 * What several orders of one message do to finished clips, each read as if it had been sent alone.
 * Nothing where they lead to no plan together.
 */
export function wishOfOrders(
  there: Wish,
  text: string,
  orders: string[],
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const latest = changedWish(there, text, facts).latest!
  if (isOnlyOut(latest.said) && latest.spoken.isOfSome) return undefined
  const isNamingGone = latest.said.subjects.includes('delete')
  const start = { ...there, isNamingGone }
  const named = isNamingGone ? withCounterpart(orders, start, wishAfter) : orders
  const read: Latest[] = []
  const undone: string[] = []
  let plans: Wish[] = []
  for (const [at, order] of named.entries()) {
    const spokenOf = read.at(-1)?.spoken.places ?? there.spokenOf
    const wish = wishAfter({ ...start, spokenOf }, order)
    if (wish.latest?.isOfUnknown) {
      undone.push(withoutJoin(orders[at]!))
      continue
    }
    read.push(wish.latest!)
    const own = wish.isArranged ? planOfSet(there, wish) : wish
    if (isPlanned(own, wish.isArranged === true)) plans = withNext(plans, own, order)
  }
  if (plans.length === 0) return undefined
  const joined = plans.reduce((all, next) => joinedPlans(all, next, facts))
  const plan = withKept(withoutShown(joined, there), there, latest.said, facts)
  // Nobody loses every clip by words that may have been misread.
  if (plan.count === 0 && clipsThat(plan, 'kept').length === 0) return ofUnknown(there, latest)
  const next = latestOf(latest, read, undone)
  return {
    ...(plan.count === 0 ? arranged(there, clipsThat(plan, 'kept'), facts) : plan),
    spokenOf: next.spoken.places,
    latest: next,
  }
}
