import { isDeepStrictEqual } from 'node:util'

import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { behindTakenBack, withMindChanged } from '../message/mind-changed.ts'
import type { Wish } from '../wish.ts'
import { arranged } from './arranged.ts'

const END = /[\s.,;:!?…–-]+$/

/**
 * "Sorry, only the first", once clips went or came back at once: whoever changes their mind in a further message is read
 * as if they had done so in the first one. Nothing where they take back nothing of it, or want more than other clips of those.
 */
export function withLastCorrected(
  there: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, order: string) => Wish,
): Wish | undefined {
  const { arrangedBy, sets = [], made } = there
  const set = sets.at(-1)
  if (!arrangedBy || !set || !there.isDone) return undefined
  const before = { ...arranged(there, set, facts), isArranged: undefined, arrangedBy: undefined }
  const { present } = presentOf(before, facts)
  const last = withMindChanged(arrangedBy, present).replace(END, '')
  const whole = `${last}, ${text}`
  const meant = behindTakenBack(text) || withMindChanged(whole, present)
  if (meant === whole) return undefined
  const next = meant ? wishAfter(before, meant) : before
  const isOfSet = next.isDone && !next.latest?.isOfUnknown && !isDeepStrictEqual(next.made, made)
  if (!isOfSet) return undefined
  const latest = changedWish(there, text, facts).latest!
  return {
    ...arranged(there, next.made!, facts),
    latest: { ...latest, acts: ['tool'], isChange: false, doubted: [] },
  }
}
