import type { Successors } from '../wish.ts'

/** A chat's clips that belong together, in the order in which everybody counts them. */
export type ClipSet = string[]

/** Clips that are there have no successors: two that took each other's place would lead in a circle. */
export const withSuccessors = (known: Successors, there: ClipSet, added: Successors): Successors =>
  Object.fromEntries(Object.entries({ ...known, ...added }).filter(([id]) => !there.includes(id)))

/** What stands in the place of a clip that went, if anything came for it and is still there. */
export function successorIn(set: ClipSet, successors: Successors, id: string): string | undefined {
  const next = successors[id]
  return next === undefined || set.includes(next) ? next : successorIn(set, successors, next)
}

/**
 * With a clip where it was in one of the sets before, of which the last is the present one. Only what came
 * in its place goes for it, unless that is to stay.
 */
export function withBack(
  sets: ClipSet[],
  successors: Successors,
  id: string,
  isBeside: boolean,
): ClipSet {
  const set = sets.at(-1)!
  if (set.includes(id)) return set
  const successor = successorIn(set, successors, id)
  if (successor && !isBeside) return set.map((each) => (each === successor ? id : each))
  if (successor) return set.toSpliced(set.indexOf(successor), 0, id)
  const before = sets.findLast((each) => each.includes(id)) ?? []
  const places = before
    .slice(0, before.indexOf(id))
    .map((each) =>
      set.indexOf(set.includes(each) ? each : (successorIn(set, successors, each) ?? '')),
    )
  return set.toSpliced((places.findLast((place) => place >= 0) ?? -1) + 1, 0, id)
}
