import { isMade, type JoinedClip } from '../../../runs/brief.ts'
import { ASPECTS, type Entry } from '../clips-wanted/there/planned-clips.ts'
import { plannedBy } from '../clips-wanted/there/planned.ts'
import type { Wish } from '../wish.ts'
import { isShownIn } from './stories-found.ts'

/** What a plan does with each clip, or all that there are where none is open */
export function entriesOf(wish: Wish): Entry[] {
  const there = wish.isDone && !wish.clips ? wish.results : undefined
  if (there) return there.projectIds.map((projectId) => ({ projectId, becomes: 'kept' }))
  if (!wish.goal) return []
  return plannedBy(wish).map(({ clip, shape, told }) => ({
    ...clip,
    ...(isMade(clip) && { aspect: ASPECTS[shape] }),
    told,
  }))
}

/** Whether a new clip of a plan tells what another one shows among others */
export const isAmong = ({ told }: Entry, joins: JoinedClip[]): boolean =>
  told !== undefined && joins.some((each) => isShownIn(each, told))
