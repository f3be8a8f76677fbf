import type { Aspect, ClipSet } from '@kavrix/service-records'

import {
  isLength,
  messageLineOf,
  namesPartOfClip,
  namesWhole,
  partsOf,
  type Reading,
  readingOf,
  shapesOfEachIn,
  withShapesJoined,
} from '../../requests/index.ts'
import { clipsThat, isMade, type PlannedClip } from '../../runs/brief.ts'
import { arranged } from './clip-set/arranged.ts'
import { setAfter } from './clip-set/clip-set.ts'
import { IT, REST, speaksOfAll } from './clips-spoken-of/clips-meant.ts'
import { presentOf, type PresentPlan } from './clips-spoken-of/present.ts'
import { isOnlyOfBack } from './clips-wanted/back/clips-called-back.ts'
import { IN_PLACE } from './clips-wanted/back/version-meant.ts'
import { ITS_PLACE } from './clips-wanted/named/sure-changes.ts'
import type { Facts } from './facts.ts'
import { isNew } from './measures/own-looks.ts'
import { changedWish } from './message/changed-wish.ts'
import { placesTelling } from './named-clips/clips-about.ts'
import { joinedPlans } from './open-plan/joined-plans.ts'
import { latestOf, planOfSet } from './open-plan/several-orders.ts'
import { tellsWhich } from './which-told.ts'
import { changesPlan, type Latest, wantsOthers, type Wish } from './wish.ts'

export type WishAfter = (earlier: Wish, order: string) => Wish

const NAMES = new Set(['results', 'wanted', 'further', 'some'])

const THEM = /\b(?:they|them|these|those)\b/i

/**
 * Whether it says by itself what is to be done, and with which clips: "number four too" says only one of them, and "the
 * others" are told by what was ordered before.
 */
function isWhole(said: Reading, clips: PresentPlan, isFirst: boolean): boolean {
  const { text, acts, subjects, passages, looks } = said
  const names = passages.filter(({ mark }) => NAMES.has(mark))
  const isOfLook = (looks.aspect ?? looks.length ?? looks.level) !== undefined || namesWhole(text)
  // "And what about a square one of the ring?"
  const isOrder = changesPlan(acts) || acts.includes('tool') || isOfLook
  const isOfAll = speaksOfAll(text) && looks.aspect !== undefined
  const isOfBefore =
    !isOfAll && (IT.test(text) || THEM.test(text)) && names.every(({ mark }) => mark !== 'results')
  const isDoing =
    subjects.length > 0 ||
    acts.includes('others') ||
    names.some(({ mark }) => mark !== 'results') ||
    isOfLook ||
    passages.some(isLength) ||
    // "The goat without the hat", but how much of its sentences goes is told with those of others.
    (passages.some(({ mark }) => mark === 'unwanted') && !namesPartOfClip(text))
  const isNaming = isOfAll || names.length > 0 || placesTelling(text, clips).length > 0
  return isOrder && isNaming && isDoing && !isOfBefore && (isFirst || !REST.test(text))
}

/** The orders of a message of which each could have been sent alone */
function wholeOrdersIn(text: string, clips: PresentPlan): string[] {
  const parts = withShapesJoined(partsOf(text, clips.present))
  const isOwn = (part: string): boolean =>
    isWhole(readingOf(part, clips.present), clips, part === parts[0])
  // "The goat can go, my aunt hates the sea. One about the oven in its place?"
  const isForGone = (last: string, part: string): boolean =>
    ITS_PLACE.test(part) && readingOf(last, clips.present).subjects.includes('delete')
  return parts.reduce<string[]>((all, part) => {
    const last = all.at(-1)
    const isNext =
      last === undefined ||
      (isOwn(last) &&
        isOwn(part) &&
        !isForGone(last, part) &&
        !tellsWhich(last, part, clips.present))
    return isNext ? [...all, part] : [...all.slice(0, -1), last + part]
  }, [])
}

/** "One more, and everything in both formats": all of it is said of the new one, too. */
function isOfAllWithNew(orders: string[], { present }: PresentPlan): boolean {
  const read = orders.map((order) => readingOf(order, present))
  const isOfAll = ({ text, looks }: Reading): boolean =>
    speaksOfAll(text) && (looks.aspect !== undefined || shapesOfEachIn(text).length > 0)
  const first = read.findIndex(wantsOthers)
  return first >= 0 && read.slice(first).some((each) => !wantsOthers(each) && isOfAll(each))
}

/** Whoever says which clips go loses no others by those that come back: only another version in the same shape, or what is to be as it was. */
function withOthersLeft(plan: Wish, facts: Facts): Wish {
  const back = plan.clips?.flatMap(({ isBack, projectId }) => (isBack && projectId) || []) ?? []
  if (back.length === 0) return plan
  const { shapes } = facts.resultsOf(back)
  const isOther = (id: string): boolean => !shapes.includes(facts.resultsOf([id]).shapes[0]!)
  const clips = plan.clips?.map((clip): PlannedClip => {
    const { projectId = '', becomes } = clip
    return becomes === 'replaced' && isOther(projectId) ? { projectId, becomes: 'kept' } : clip
  })
  return { ...plan, clips }
}

/** The clips that a plan leaves which makes none, each in its place */
function setOf({ clips = [] }: Wish, there: Wish): ClipSet {
  const { made = [], sets = [], successors = {} } = there
  const back = clips.flatMap(({ isBack, projectId }) => (isBack && projectId) || [])
  const out = clipsThat({ clips }, 'replaced')
  return setAfter([...sets, made], successors, { out, back })
}

/** What several orders for finished clips come to together, each of which was carried out by itself; nothing where one leads to no plan */
export function allTogether(
  there: Wish,
  latest: Latest,
  wishes: Wish[],
  facts: Facts,
): Wish | undefined {
  const isNamingGone = latest.said.subjects.includes('delete')
  const plans = wishes.map((next) => {
    const own = next.isArranged ? planOfSet(there, next) : next
    const { text = '', subjects = [], looks } = next.latest?.said ?? {}
    // "The stove upright" changes the one that is there, also where it was upright before.
    const isInPlace = IN_PLACE.test(text) || (looks?.aspect && !subjects.includes('back'))
    return isNamingGone && !isInPlace ? withOthersLeft(own, facts) : own
  })
  const isPlan = ({ latest: said, clips, open }: Wish): boolean =>
    said !== undefined && !said.isOfUnknown && clips !== undefined && open === 'changed'
  if (!plans.every(isPlan)) return undefined
  const plan = plans.reduce((all, next) => joinedPlans(all, next, facts))
  const staying = clipsThat(plan, 'kept')
  // Nobody loses every clip by words that may have been misread.
  if (plan.count === 0 && staying.length === 0) return undefined
  const read = wishes.map((next) => next.latest!)
  const undone = read.flatMap((each) => each.undone ?? [])
  const own = latestOf(latest, read, undone)
  const next =
    plan.count === 0
      ? arranged(there, setOf(plan, there), facts)
      : { ...plan, spokenOf: own.spoken.places }
  return { ...next, latest: own }
}

/**
 * "The long ring one back, and all of them square, too": what is said of the short one, for which it comes, is said of the
 * long one, and what is said of all is said of those that come back, too.
 */
function isOfReturning({ made = [] }: Wish, orders: string[], wishes: Wish[]): boolean {
  const backs = wishes.filter(
    (next) => next.isArranged && next.made!.some((id) => !made.includes(id)),
  )
  const given = backs.flatMap((next) => made.filter((id) => !next.made!.includes(id)))
  return wishes.some((next, at) => {
    const changed = clipsThat(next, 'changed')
    const isOfAll = speaksOfAll(orders[at]!) && changed.length > 0 && backs.length > 0
    return isOfAll || changed.some((id) => given.includes(id))
  })
}

/** The shape in which a plan brings further versions of clips, where it does nothing else to any */
function shapeBeside({ clips = [], aspect }: Wish): Aspect | 'own' | undefined {
  const changed = clips.filter(({ becomes }) => becomes === 'changed')
  const [shape, ...others] = new Set(changed.map((clip) => clip.aspect ?? aspect))
  return others.length === 0 && changed.every(({ isBeside }) => isBeside) ? shape : undefined
}

/** "One more. And all of them wide, too": the new one comes in both shapes, and shows the same in each. */
export function withNewBeside(plan: Wish, shape: Aspect): Wish {
  const { shows = [] } = plan
  const isOther = (clip: PlannedClip): boolean => (clip.aspect ?? plan.aspect) !== shape
  const news = plan.clips!.filter(isNew)
  const inBoth = (clip: PlannedClip): PlannedClip[] => {
    const again = { ...clip, aspect: shape, ...(shows.length === 0 && { isAgain: true as const }) }
    return isNew(clip) && isOther(clip) ? [clip, again] : [clip]
  }
  const clips = plan.clips!.flatMap(inBoth)
  return {
    ...plan,
    clips,
    count: clips.filter(isMade).length,
    shows: shows.flatMap((told, at) => (isOther(news[at]!) ? [told, told] : [told])),
  }
}

/**
 * What a message makes of finished clips that orders several things, each carried out as if it had been sent alone.
 * Nothing where one of them needs the others, or leads to no plan.
 */
export function wishOfEach(
  { options: _answered, ...wish }: Wish,
  text: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  if (!wish.isDone || !wish.results) return undefined
  const there = { ...wish, latest: undefined, isArranged: undefined }
  const orders = wholeOrdersIn(messageLineOf(text), presentOf(there, facts))
  if (orders.length < 2) return undefined
  const latest = changedWish(there, text, facts).latest!
  const { subjects } = latest.said
  if (isOnlyOfBack(there, latest.said, facts)) return undefined
  // Which clips are put together, and in which order, is told by all of it.
  if (subjects.some((each) => each === 'join' || each === 'sequence')) return undefined
  const start = { ...there, isNamingGone: subjects.includes('delete') }
  const wishes: Wish[] = []
  for (const order of orders) {
    const spokenOf = wishes.at(-1)?.latest?.spoken.places ?? there.spokenOf
    const next = wishAfter({ ...start, spokenOf }, order)
    if (!next.latest || next.latest.isOfUnknown) return undefined
    wishes.push(next)
  }
  if (isOfReturning(there, orders, wishes)) return undefined
  const plan = allTogether(there, latest, wishes, facts)
  if (!isOfAllWithNew(orders, presentOf(there, facts))) return plan
  const shape = wishes.map(shapeBeside).find(Boolean)
  return plan && shape && shape !== 'own' ? withNewBeside(plan, shape) : undefined
}
