import { type ClipSet, type Successors, withBack } from '@kavrix/service-records'

import { countNamed } from '../../../requests/index.ts'
import { placesCounted } from '../named-clips/named-clips.ts'

/** Clips that are there have no successors any more. */
export function withSuccessors(known: Successors, there: ClipSet, added: Successors): Successors {
  const left = Object.entries(known).filter(([id]) => !there.includes(id))
  return { ...Object.fromEntries(left), ...added }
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
