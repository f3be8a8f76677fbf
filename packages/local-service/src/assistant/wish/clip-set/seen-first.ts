import { latestPlanned } from '../clips-wanted/plan-wanted.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import type { Wish } from '../wish.ts'
import { isPlainlySaid } from './plainly-said.ts'

/** Clips that go are seen in a plan first, unless a message says plainly which: whatever else it was read as costs none. */
export function withGoingSeen(earlier: Wish, next: Wish, written: string, facts: Facts): Wish {
  const there = thereIn(earlier)
  const isSeenFirst =
    there !== undefined &&
    next.isArranged === true &&
    !isPlainlySaid(earlier, there, next.made!, written, facts)
  return { ...next, isSeenFirst }
}

/** The plan for clips that would otherwise be put together at once */
export function planSeenFirst(wish: Wish): Wish {
  const { isSeenFirst, arrangedFrom: there, made = [], latest, talk, order, titled } = wish
  if (!isSeenFirst || !there?.results || !latest) return wish
  const { projectIds } = there.results
  const places = projectIds.flatMap((id, at) => (made.includes(id) ? [] : at))
  return {
    ...planOfSet(there, wish),
    isDone: undefined,
    talk,
    order,
    titled,
    latest: latestPlanned(latest, places, projectIds.length, false),
  }
}
