/** A chat's clips that belong together, in the order in which everybody counts them. */
export type ClipSet = string[]

/** The clip of a set that stands before one of another set, as far as both have any in common. */
const neighbourIn = (set: ClipSet, before: ClipSet, id: string): string =>
  before.slice(0, before.indexOf(id)).findLast((each) => set.includes(each)) ?? ''

/** What came instead of a clip that was in an earlier set, if it is still there. */
function successorOf(id: string, sets: ClipSet[]): string | undefined {
  const at = sets.findLastIndex((each) => each.includes(id))
  const [before = [], after = []] = sets.slice(at)
  const neighbour = neighbourIn(after, before, id)
  const next = after[after.indexOf(neighbour) + before.indexOf(id) - before.indexOf(neighbour)]
  if (next === undefined || before.includes(next)) return undefined
  return sets.at(-1)!.includes(next) ? next : successorOf(next, sets)
}

/**
 * With a clip where it was in one of the sets before, of which the last is the present one. Whatever has
 * come there instead goes, unless it is to stay.
 */
export function withBack(sets: ClipSet[], id: string, isBeside: boolean): ClipSet {
  const set = sets.at(-1)!
  const successor = successorOf(id, sets)
  if (successor && !isBeside) return set.map((each) => (each === successor ? id : each))
  if (successor) return set.toSpliced(set.indexOf(successor), 0, id)
  const before = sets.findLast((each) => each.includes(id)) ?? []
  const places = before
    .slice(0, before.indexOf(id))
    .map((each) => set.indexOf(set.includes(each) ? each : (successorOf(each, sets) ?? '')))
  return set.toSpliced((places.findLast((place) => place >= 0) ?? -1) + 1, 0, id)
}

/** The clip that stood at a place before another one did. */
export const formerAt = (sets: ClipSet[], place: number): ClipSet =>
  sets
    .flatMap((each) => each[place] ?? [])
    .filter((id) => !sets.at(-1)!.includes(id))
    .slice(-1)
