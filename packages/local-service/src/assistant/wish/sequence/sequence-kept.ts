import { thereIn } from '../clips-wanted/there/stories-known.ts'
import { clipsWanted, isNew } from '../measures/own-looks.ts'
import type { Wish } from '../wish.ts'
import { clipsStandingIn, type StandingClip } from './standing-clips.ts'
import { standingSo } from './with-sequence.ts'

const idsOf = (clips: StandingClip[]): string => clips.map(({ id }) => id).join()

/** A plan whose clips stand as they would if nobody had told an order */
function asUsual(plan: Wish): StandingClip[] {
  const made = thereIn(plan)?.made ?? []
  const clips = clipsWanted(plan)
  const there = clips
    .filter((clip) => !isNew(clip))
    .map(({ place: _chosen, ...clip }) => clip)
    .toSorted((one, other) => made.indexOf(one.projectId!) - made.indexOf(other.projectId!))
  return clipsStandingIn([...there, ...clips.filter(isNew)], plan.shows)
}

/** Whatever a message changes of a plan, its clips stay in the order that somebody has told before. */
export function withSequenceKept(plan: Wish, next: Wish): Wish {
  const isOpen = !plan.isDone && plan.clips && !next.isDone && next.clips
  if (!isOpen || next.latest?.isInSequence) return next
  const before = clipsStandingIn(clipsWanted(plan), plan.shows)
  if (idsOf(before) === idsOf(asUsual(plan))) return next
  const standing = clipsStandingIn(clipsWanted(next), next.shows)
  const placeOf = ({ id }: StandingClip): number => before.findIndex((each) => each.id === id)
  const known = standing.filter((clip) => placeOf(clip) >= 0)
  const inTurn = known.toSorted((one, other) => placeOf(one) - placeOf(other))
  return standingSo(
    next,
    standing.map((clip) => (known.includes(clip) ? inTurn.shift()! : clip)),
  )
}
