import { standingIn } from '../clips-spoken-of/clip-standing.ts'
import { clipsNamedOf } from '../clips-wanted/named/clips-named.ts'
import { isTold } from '../clips-wanted/there/planned.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import { OTHERS } from '../named-clips/clips-grouped.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Wish } from '../wish.ts'
import { clausesIn } from './spared-clips.ts'

/** "Keep that" */
const isPointing = (clause: string): boolean => {
  const { is, name = '' } = standingIn(clause) ?? {}
  return is === 'left' && tellingIn(name).length === 0 && /\b(?:it|that|those|them)\b/i.test(name)
}

/**
 * "The parade is right, keep that, but the dog I want square": what a correction only says of a new story that stays is no
 * order, and points at no clip that is there.
 */
export function withoutPinned(plan: Wish, text: string, facts: Facts): string {
  const isOpen = !plan.isDone && thereIn(plan) !== undefined && plan.shows?.some(isTold)
  const clauses = isOpen ? clausesIn(text) : []
  const at = clauses.findIndex(isPointing)
  const [pinned, left] = [clauses[at - 1], clauses.toSpliced(Math.max(0, at - 1), 2).join(' ')]
  if (!pinned || !/\p{L}/u.test(left) || OTHERS.test(left)) return text
  const { ids, clips } = clipsNamedOf(plan, facts)
  const places = placesAbout(pinned, { titles: clips.titles })
  const isOfNew = places.length > 0 && places.every((each) => ids[each]!.startsWith('new '))
  return isOfNew ? left : text
}
