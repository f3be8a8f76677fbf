import { messageLineOf, partsOf } from '../../requests/index.ts'
import { presentOf } from './clips-spoken-of/present.ts'
import type { Facts } from './facts.ts'
import { changedWish } from './message/changed-wish.ts'
import { formOf, type Wish } from './wish.ts'

/** Whether an order wants the whole video beside the clips that there are */
function wantsWhole(there: Wish, order: string, facts: Facts): boolean {
  const { acts } = changedWish(there, order, facts).latest!
  return acts.includes('more') && acts.includes('edit')
}

/**
 * "The first one wide, and the whole video with captions": that is no clip, so the clips are seen to, and it is told that
 * the other comes later. Nothing where a message orders only one of them.
 */
export function withOtherKindLater(
  there: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, text: string) => Wish,
): Wish | undefined {
  if (!there.isDone || !there.results || formOf(there) !== 'clips') return undefined
  const orders = partsOf(messageLineOf(text), presentOf(there, facts).present)
  if (orders.length < 2) return undefined
  const ofClips = orders.filter((order) => !wantsWhole(there, order, facts))
  if (ofClips.length === orders.length) return undefined
  const left = ofClips.join('')
  const next = left.trim() ? wishAfter(there, left) : there
  const isOrder = next.isArranged ?? (next.open === 'changed' && next.clips !== undefined)
  return isOrder && next.latest
    ? { ...next, latest: { ...next.latest, beside: 'edit' } }
    : undefined
}
