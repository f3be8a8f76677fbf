import { isDeepStrictEqual } from 'node:util'

import { type ClipSet, successorIn } from '@kavrix/service-records'

import type { Facts, Results } from '../facts.ts'
import type { Latest, Wish } from '../wish.ts'
import { withSuccessors } from './clip-set.ts'

/** The clips of a conversation with their history: whatever is planned, they stay known. */
export const keepingOf = (there: Wish): Partial<Wish> => {
  const { made, results, sets, successors, newest, makings } = there
  return { made, results, sets, successors, newest, makings }
}

/** Nobody can tell which clips a message means, or which of those that went: it is asked, and all stay. */
export const ofUnknown = (there: Wish, latest: Latest, gone?: Results): Wish => ({
  ...there,
  latest: { ...latest, isByHand: true, isOfUnknown: true, gone },
})

/** With its clips put together anew: what is said from now on is said of these. */
export function arranged(there: Wish, set: ClipSet, facts: Facts): Wish {
  const { made = [], makings = {}, sets = [], successors = {}, newest = [] } = there
  const results = facts.resultsOf(set)
  const back = set.filter((id) => !made.includes(id))
  const swapped = back.flatMap((id) => {
    const gone = successorIn(made, successors, id)
    return gone && !set.includes(gone) ? [[gone, id]] : []
  })
  return {
    ...there,
    ...(back.length === set.length && makings[set[0]!]),
    aspect: (areAlike(results.shapes) && results.shapes[0]) || there.aspect,
    made: set,
    results,
    sets: [...sets, made],
    successors: withSuccessors(successors, set, Object.fromEntries(swapped)),
    newest: back.length > 0 ? back : newest.filter((id) => set.includes(id)),
    spokenOf: undefined,
    isArranged: true,
    arrangedFrom: there.isArranged
      ? there.arrangedFrom
      : { ...there, arrangedFrom: undefined, options: undefined, latest: undefined },
  }
}

/** With its clips as a button has them that undoes how they were put together, and all else as it was then */
export function undone(wish: Wish, written: string, facts: Facts): Wish | undefined {
  const { set } = wish.options?.find(({ reply }) => reply === written) ?? {}
  if (!set) return undefined
  const { made, results, sets, isArranged, arrangedFrom } = arranged(wish, set, facts)
  return { ...(wish.arrangedFrom ?? wish), made, results, sets, isArranged, arrangedFrom }
}

export const areAlike = (values: unknown[]): boolean =>
  values.every((value) => isDeepStrictEqual(value, values[0]))
