import { type ClipSet, successorIn, type Successors } from '@kavrix/service-records'

import { countNamed } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { setAfter, type SetOrder } from './clip-set.ts'

/** "No, I want both", "can I have all four" */
const BOTH =
  /\b(?:want|have|keep|need|like|take|get|give|use)\b[^.!?]*\b(?:(both)|all (?:of )?(?:the )?(\w+))(?: of them)?\W*$/i

/** Whatever was made and is not in the set, in the order in which it was made */
export const earlierIn = ({ makings = {}, results }: Wish): ClipSet =>
  Object.keys(makings).filter((id) => !results?.projectIds.includes(id))

export type Clips = {
  set: ClipSet
  sets: ClipSet[]
  earlier: ClipSet
  /** All of them, in the order in which they were made */
  all: ClipSet
  successors: Successors
}

/** All clips of a conversation, by what has become of them */
export function clipsKnown(there: Wish, facts: Facts): Clips {
  const { projectIds: set } = there.results!
  const sets = [...(there.sets ?? []).map((each) => facts.resultsOf(each).projectIds), set]
  const { makings = {}, successors = {} } = there
  return { set, sets, earlier: earlierIn(there), all: Object.keys(makings), successors }
}

/** The clips that are there as an order leaves them */
export const setWith = ({ sets, successors }: Clips, order: SetOrder): ClipSet =>
  setAfter(sets, successors, order)

/** Who wants more clips than there are, and has had so many, wants those that went last beside what came for them. */
export function allIn(text: string, { set, sets, successors }: Clips): ClipSet {
  const [, both, all = ''] = BOTH.exec(text) ?? []
  const gone = sets.at(-2)?.filter((id) => !set.includes(id)) ?? []
  const next = gone.filter((id) => successorIn(set, successors, id))
  const count = both ? 2 : countNamed(all, NaN)
  const isMeant = both ? gone.length + next.length === count : gone.length + set.length === count
  return isMeant ? gone : []
}

/** What each change took away that is not there, the latest last */
export const goneIn = ({ set, sets }: Clips): ClipSet[] =>
  sets.map((each) => each.filter((id) => !set.includes(id))).filter(({ length }) => length > 0)
