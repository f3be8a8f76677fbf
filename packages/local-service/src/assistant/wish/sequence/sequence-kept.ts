import { clipsWanted } from '../measures/own-looks.ts'
import type { Wish } from '../wish.ts'
import { clipsStandingIn, isSameClip, standingSo } from './standing-clips.ts'

/** Whatever a message changes of an open plan, its clips stay in the order that was told or chosen for it. */
export function withSequenceKept(plan: Wish, next: Wish): Wish {
  const isOpen = !plan.isDone && plan.clips && !next.isDone && next.clips
  if (!isOpen || next.latest?.isInSequence) return next
  const standing = clipsStandingIn(clipsWanted(next), next.shows)
  const staying = clipsStandingIn(clipsWanted(plan), plan.shows).flatMap(
    (before) => standing.find((clip) => isSameClip(clip, before)) ?? [],
  )
  const inTurn = [...new Set(staying)]
  const order = standing.map((clip) => (staying.includes(clip) ? inTurn.shift()! : clip))
  const isSame = order.every((clip, at) => clip === standing[at])
  return isSame ? next : standingSo(next, order)
}
