import {
  type ForeseenResult,
  joinedFor,
  joinedInOrder,
  resultKeyOf,
} from '../../../foundation/api/index.ts'
import type { Plan } from './plan-in-step.ts'

/** A clip that a plan puts together, saying what its clips say in their order now */
export function asOrdered(plan: Plan, clip: ForeseenResult, original: Plan): ForeseenResult {
  const key = resultKeyOf(clip)
  const told = original.results?.find((each) => resultKeyOf(each) === key)
  const [before, now] = [told && joinedFor(original, told), joinedFor(plan, clip)]
  return before && now ? { ...clip, story: joinedInOrder(told!, before, now).story } : clip
}

/** A plan that shows the clip at this place of a joined one before the one that it follows. */
export function withJoinedForward<Planned extends Plan>(
  plan: Planned,
  clip: ForeseenResult,
  place: number,
): Planned | undefined {
  const joins = joinedFor(plan, clip)
  const [before, own] = joins?.slice(Math.max(0, place - 1), place + 1) ?? []
  if (!before || !own || place < 1) return undefined
  const next = joins!.toSpliced(place - 1, 2, own, before)
  return {
    ...plan,
    clips: plan.clips!.map((each) => (each.joins === joins ? { ...each, joins: next } : each)),
  }
}
