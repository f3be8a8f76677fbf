import { namesPartOfClip } from '../../../requests/index.ts'
import { isJoined } from '../../../runs/record/taken.ts'
import { unchanged, wishWith } from '../clips-wanted/plan-wanted.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { GOING } from '../message/planned-clips.ts'
import { joinedPlans } from '../open-plan/joined-plans.ts'
import type { Wish } from '../wish.ts'
import { placesCorrected } from './clips-corrected.ts'
import { type Joinable, joinableIn } from './joinable-clips.ts'
import { namesBeside, onlyJoined, withoutJoined } from './joined-meant.ts'
import { namesCorrected, withStoriesSaid } from './stories-said.ts'
import { planBefore, planTogether } from './together-wish.ts'

/** Those of which one is put together: they may go. */
const SINGLE_ONES =
  /\b(?:originals|singles|individuals|(?:old|original|separate|single|individual) (?:ones|clips|videos|versions))\b/i

/** "And the same without the dress": said of the clip that was put together last, of which another one comes */
const SAME = /(?:^(?:(?:and|now|ok) )*|\b(?:the|that) )same\b(?! \p{L}+s\b)/iu

/** The clips of which a plan puts one together, or of which that was done last where a message wants the same */
function joinedBefore(wish: Wish, text: string, joinable: Joinable): number[] {
  if (!wish.isDone) return joinable.usual
  const last = joinable.joins.at(-1)?.parts ?? []
  if (!SAME.test(text) || !isJoined(last)) return []
  const placeOf = (at: number): number => {
    const [first] = joinable.joins[at]!.parts
    return last.findIndex(
      (part) => part.mediaId === first?.mediaId && part.startMs === first.startMs,
    )
  }
  return joinable.singles
    .filter((at) => placeOf(at) >= 0)
    .toSorted((one, other) => placeOf(one) - placeOf(other))
}

/** A plan that puts clips together, once a message refuses that, or the only one beside it */
function planRefused(plan: Wish, text: string, isOfOthers: boolean, facts: Facts) {
  const left = withoutJoined(plan, text) ?? (isOfOthers ? onlyJoined(plan, text, facts) : undefined)
  const { latest } = changedWish(thereIn(plan) ?? plan, text, facts)
  return left && wishWith({ ...plan, clips: undefined }, left, [], latest!, facts)
}

/** A plan that puts clips together, once a message has corrected which these are; finished clips stay as they are. */
export function wishCorrected(plan: Wish, text: string, facts: Facts): Wish | undefined {
  const before = planBefore(plan)
  const there = thereIn(plan)
  if (!(before ?? (plan.isDone && there)) || namesPartOfClip(text)) return undefined
  const known = joinableIn(plan, facts)
  const isOfOthers = before !== undefined && namesBeside(plan, namesCorrected(text, known), facts)
  const refused = before && planRefused(plan, text, isOfOthers, facts)
  if (refused ?? isOfOthers) return refused
  const joinable = before ? withStoriesSaid(known, text, plan, facts) : known
  const joined = joinedBefore(plan, text, joinable)
  if (joined.length < 2) return undefined
  const isOfOld = before && SINGLE_ONES.test(text) && GOING.test(text)
  const places = placesCorrected(text, joined, joinable) ?? (isOfOld ? joined : undefined)
  if (!places) return undefined
  const base = there ?? plan
  const { latest } = changedWish(base, text, facts)
  // A single finished clip is there already.
  if (places.length < (there ? 2 : 1)) return before && unchanged(plan, latest!)
  const together = planTogether(base, joinable, places, latest!, facts, before)
  const next = before?.rest ? joinedPlans(together, before.rest, facts) : together
  return { ...next, latest: { ...together.latest!, isTogether: true } }
}
