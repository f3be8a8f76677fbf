import { countNamed } from '../../../requests/index.ts'
import { placesCounted } from '../named-clips/named-clips.ts'

/** What came in the place of each clip that went: whatever else came since has nothing to do with it. */
export type Successors = Record<string, string>

/** A chat's clips that belong together, in the order in which everybody counts them. */
export type ClipSet = string[]

/** Clips that are there have no successors any more. */
export function withSuccessors(known: Successors, there: ClipSet, added: Successors): Successors {
  const left = Object.entries(known).filter(([id]) => !there.includes(id))
  return { ...Object.fromEntries(left), ...added }
}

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

/** What a message does to a set: those that it names go or come back, and no others. */
export type SetOrder = {
  out?: ClipSet
  back?: ClipSet
  /** Each comes in the place of what came for it: only where somebody says so, and names nothing else to go. */
  isInstead?: boolean
}

/** The last of these sets as an order leaves it. */
export function setAfter(
  sets: ClipSet[],
  successors: Successors,
  { out = [], back = [], isInstead = false }: SetOrder,
): ClipSet {
  const isBeside = !isInstead || out.length > 0
  return back
    .reduceRight(
      (set, id) => withBack([...sets.slice(0, -1), set], successors, id, isBeside),
      sets.at(-1)!,
    )
    .filter((id) => !out.includes(id))
}

/** The clips that are no longer there, by the places that they had, or else among those that went last. */
export function formerNamed(sets: ClipSet[], words: string): ClipSet {
  const set = sets.at(-1)!
  const gone = sets.map((each) => each.filter((id) => !set.includes(id)))
  const namedIn = (ids: ClipSet): ClipSet => placesCounted(words, ids.length).map((at) => ids[at]!)
  // "The other three"
  const count = countNamed(words)
  const others = /\bothers?\b/i.test(words) && gone.findLast(({ length }) => length === count)
  if (others) return others
  return (
    [...sets.toReversed(), ...gone.toReversed()]
      .map((each) => namedIn(each).filter((id) => !set.includes(id)))
      .find((ids) => ids.length > 0) ?? []
  )
}
