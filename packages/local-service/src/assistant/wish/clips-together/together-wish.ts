import type { Aspect } from '@kavrix/service-records'

import { lengthToldIn, type Reading } from '../../../requests/index.ts'
import { isMade, type JoinedClip, type PlannedClip } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { ofUnknown } from '../clip-set/arranged.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { partsSaidIn, type Said } from '../clips-wanted/named/parts-said.ts'
import { wishWith } from '../clips-wanted/plan-wanted.ts'
import { lastingAfter } from '../clips-wanted/shown/changes-wanted.ts'
import { mostOf } from '../clips-wanted/shown/look-of-plan.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { GOING } from '../message/planned-clips.ts'
import { joinedPlans } from '../open-plan/joined-plans.ts'
import { plannedAnew } from '../open-plan/planned-anew.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { formOf, type Latest, wantsOthers, type Wish } from '../wish.ts'
import { type Joinable, joinableIn } from './joinable-clips.ts'
import { isJoining } from './listed/joining-said.ts'
import { tellsPlace } from './place-told.ts'
import { placesTogether, unknownIn } from './places-together.ts'
import { entriesOf, isAmong } from './planned-entries.ts'
import { plannedTogether } from './put-together.ts'
import { shapesWanted } from './shapes-wanted.ts'

/** "The originals", "the separate ones": those of which a clip is put together */
const OLD_ONES = /\b(?:old|originals?|separate(?:ly)?|singles?|individual(?:s|ly)?|on their own)\b/i
/** "I don't need them separately any more" */
const UNNEEDED = /(?:n['’]?t|\bnot|\bno longer)(?: really| actually)? (?:need|want)\b/i
const INSTEAD = /\b(?:instead of|in place of|replac\w+)\b/i
/** But not "the dress instead of the melon" */
const INSTEAD_OF_THEM =
  /\bin their place\b|\b(?:instead of|in place of|replac\w+) (?:them|these|those|all|both|the (?:two|three|four|\d+))\b/i

/** Whether the clips go of which one is put together */
export const saysOldOut = (text: string): boolean =>
  INSTEAD_OF_THEM.test(text) ||
  (OLD_ONES.test(text) && [GOING, INSTEAD, UNNEEDED].some((words) => words.test(text)))

/** "Chain, then knees. And I need it wide": what is said of it is said of the clip that is put together. */
const isOfWhole = (text: string): boolean => /\b(?:make|need|want|have|get) it\b/i.test(text)

/** Whether a part of a message orders something else than what is put together */
function isOfOthers({ read, names, besides }: Said): boolean {
  const { acts, subjects, looks, text } = read
  if (subjects.includes('join') || subjects.includes('sequence') || saysOldOut(text)) return false
  // "Not the first one" is said of what is put together: a finished clip only goes by words for that.
  if (subjects.includes('delete') && !subjects.includes('back')) return GOING.test(text)
  if (wantsOthers({ acts }) || subjects.includes('back')) return true
  if (tellsPlace(text) || isOfWhole(text)) return false
  return names.length > 0 && (looks.aspect ?? looks.length ?? besides[0]) !== undefined
}

const EACH = /\b(?:each|per clip|apiece)\b/i

/** How long a message wants the clip to be that is put together of these: "20 seconds of each", too */
export function lengthWanted(
  said: Reading,
  joins: JoinedClip[],
  wish: Wish,
  facts: Facts,
  before?: string,
): string | undefined {
  const parts = joins.flatMap((clip) => clip.parts)
  const allMs = parts.reduce((sum, part) => sum + part.endMs - part.startMs, 0)
  const wholeMs = (before && lengthToldIn(before)?.bestMs) || allMs
  const count = EACH.test(said.text) ? joins.length : 1
  const extent = said.looks.length === 'more' ? 'longer' : 'lasting'
  const lasting = lastingAfter(said, extent, wholeMs / count, wish, facts, true)
  const length = lasting && count > 1 ? lengthToldIn(lasting) : undefined
  if (!length) return lasting
  const isLimit = length.phrase.startsWith('up to')
  const seconds = Math.round((count * (isLimit ? length.mostMs : length.bestMs)) / 1_000)
  return `${isLimit ? 'up to' : 'about'} ${seconds} seconds`
}

/** An open plan that puts clips together: how that looks, whether its clips go, and what else is planned */
type Before = Pick<PlannedClip, 'lasting' | 'compilation'> & {
  shapes: Aspect[]
  isOldGoing: boolean
  rest?: Wish
}

export function planBefore(plan: Wish): Before | undefined {
  const joined = plannedTogether(plan)
  const [together] = joined
  if (!together) return undefined
  const isOld = ({ projectId, becomes }: PlannedClip): boolean =>
    becomes === 'replaced' && together.joins!.some((each) => each.projectId === projectId)
  const clips = plan.clips!.flatMap((clip): PlannedClip[] => {
    if (clip.joins) return []
    return [isOld(clip) ? { projectId: clip.projectId, becomes: 'kept' } : clip]
  })
  const isIdle = clips.every(({ becomes, isBack }) => becomes === 'kept' && !isBack)
  const rest = { ...plan, clips, count: clips.filter(isMade).length }
  return {
    shapes: joined.flatMap(({ aspect = plan.aspect }) => (aspect === 'own' ? [] : (aspect ?? []))),
    lasting: together.lasting,
    compilation: together.compilation,
    isOldGoing: plan.clips!.some(isOld),
    rest: isIdle || !thereIn(plan) ? undefined : rest,
  }
}

/** A plan for one clip of several, with all else as it is */
export function planTogether(
  wish: Wish,
  joinable: Joinable,
  places: number[],
  latest: Latest,
  facts: Facts,
  before?: Before,
): Wish {
  const { said } = latest
  const joins = places.map((at) => joinable.joins[at]!)
  const isOldOut = saysOldOut(said.text) || before?.isOldGoing
  const ids = thereIn(wish)?.results?.projectIds ?? []
  const entries = ids.map((projectId, at): Entry => {
    return { projectId, becomes: isOldOut && places.includes(at) ? 'replaced' : 'kept' }
  })
  // Of an open plan, what isn't put together is made as it was.
  const planned = thereIn(wish) ? [] : entriesOf(wish)
  const news = joins.filter((each) => planned.every((clip) => !clip.joins?.includes(each)))
  const left = planned.filter((each) => !each.joins && !isAmong(each, news))
  const place = planned.findIndex((each) => !left.includes(each))
  const own = before?.shapes ?? [mostOf(places.map((at) => joinable.shapes[at]!))!]
  const lasting = lengthWanted(said, joins, wish, facts, before?.lasting) ?? before?.lasting
  const compilation = before?.compilation
  const together = shapesWanted(said, own).map((aspect): Entry => ({
    becomes: 'joined',
    joins,
    aspect,
    ...(lasting ? { lasting } : { isAsLong: true }),
    ...(compilation && { compilation }),
  }))
  const all = [...entries, ...left.toSpliced(Math.max(0, place), 0, ...together)]
  return wishWith({ ...wish, clips: undefined }, all, [], latest, facts)
}

/** "Keep the singles": what is put together stays as it is in any case. */
const KEEPING = /^\W*(?:(?:and|but|please|pls) )*(?:keep|leave)\b(?!.*\b(?:only|just)\b)/i

/** "Bring the clips into this order: …" */
const isOnlyOrdering = (text: string): boolean =>
  /\b(?:in|into) (?:this|that|the following) order\b/i.test(text) && !isJoining(text)

/**
 * What a message makes of clips that it wants in one video: a plan for one more clip, that shows these one after the
 * other, and leaves them as they are. What else it orders is planned with it.
 */
export function wishTogether(
  earlier: Wish,
  text: string,
  facts: Facts,
  wishAfter: (wish: Wish, order: string) => Wish,
): Wish | undefined {
  const there = thereIn(earlier)
  const base = there ?? earlier
  const { latest } = changedWish(base, text, facts)
  const { said } = latest!
  const before = planBefore(earlier)
  if (formOf(base) !== 'clips' || !said.subjects.includes('join') || isOnlyOrdering(said.text))
    return undefined
  const joinable = joinableIn(earlier, facts)
  if (joinable.joins.length < 2) return undefined
  const parts = partsSaidIn(said, said.passages, presentOf(base, facts))
  const others = parts.filter(isOfOthers).map(({ read }) => read.text)
  const rest = others.reduce((left, other) => left.replace(other, ' '), said.text)
  const own = others.length > 0 ? changedWish(base, rest, facts).latest! : latest!
  const passages = own.said.passages.filter((each) => !OLD_ONES.test(each.text))
  const places = placesTogether({ ...own.said, passages }, joinable, false)
  if (places.length < 2) return there && { ...ofUnknown(there, latest!), order: said }
  const together = planTogether(base, joinable, places, own, facts, before)
  const plan = before?.rest ? joinedPlans(together, before.rest, facts) : together
  const beside = others.filter((each) => !KEEPING.test(each)).join(' ')
  const next = beside ? wishAfter(base, beside) : undefined
  const ofOthers = next?.isArranged ? planOfSet(base, next) : next
  const whole = ofOthers?.clips ? joinedPlans(plan, ofOthers, facts) : plan
  const read = { ...whole, latest: { ...together.latest!, isTogether: true } }
  return earlier.isDone || !there || before ? read : plannedAnew(earlier, read, facts)
}

/** Clips that somebody has ordered to be put together, once it is known which they mean */
export function togetherOfChosen(asked: Wish, places: number[], facts: Facts): Wish | undefined {
  const { order } = asked
  const there = thereIn(asked)
  if (!there || !order?.subjects.includes('join')) return undefined
  const chosen = places.map((at) => filled(REPLIES.which.name, { number: at + 1 })).join(' and ')
  const [unknown] = unknownIn(order, joinableIn(there, facts))
  const text = unknown
    ? order.text.replace(unknown, chosen).replace(`${chosen} one`, chosen)
    : `${order.text}, ${chosen}`
  return wishTogether(there, text, facts, (wish) => wish)
}
