import type { PlannedClip } from '../../../runs/brief.ts'
import { clipsWanted, isNew } from '../measures/own-looks.ts'
import { INSTEAD } from '../message/alternatives.ts'
import type { Wish } from '../wish.ts'

const isGoing = ({ becomes, isOut }: PlannedClip): boolean => becomes === 'replaced' && !isOut

/** "Two more, and I don't need the upright one": these come beside all others, and not in its place. */
export function withPlacesLeft(earlier: Wish, next: Wish, message: string): Wish {
  if (!earlier.isDone || !next.clips || INSTEAD.test(message)) return next
  const isBeside = clipsWanted(next).filter(isNew).length > next.clips.filter(isGoing).length
  if (!isBeside) return next
  return {
    ...next,
    clips: next.clips.map((each) => (isGoing(each) ? { ...each, isOut: true } : each)),
  }
}
