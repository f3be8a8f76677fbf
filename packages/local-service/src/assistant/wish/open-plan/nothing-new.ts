import type { Reading } from '../../../requests/index.ts'
import { PROJECT_HEADER } from '../../conversation/latest-text.ts'
import { unchanged } from '../clips-wanted/plan-wanted.ts'
import type { WishAfter } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { isOfClip } from '../offers/chosen-clips.ts'
import { asLeft } from '../order-wish.ts'
import { NOBODY, type Wish } from '../wish.ts'
import { calledOff } from './called-off.ts'

/** A message that takes back all that it orders leaves everything as it is, also an open plan. */
export function withNothingNew(earlier: Wish, facts: Facts): Wish {
  const there = { ...asLeft(earlier), isArranged: undefined, options: undefined, ways: undefined }
  const { latest } = changedWish(there, there.isDone ? 'Never mind' : 'OK', facts)
  return unchanged(there, latest!)
}

/** What a message means that calls the open plan off */
export function ofNoPlan(
  earlier: Wish,
  written: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  // So may somebody who is asked which clips they mean.
  const isAsked = earlier.isDone && earlier.options?.some(isOfClip)
  const plan = isAsked ? { ...earlier, isDone: undefined, before: earlier } : earlier
  const [header = ''] = PROJECT_HEADER.exec(written) ?? []
  const text = written.slice(header.length)
  const off = calledOff(plan, text, facts)
  if (!off) return undefined
  if (off.left) return wishAfter(off.there, header + off.left)
  const latest = changedWish(plan, text, facts).latest!
  const said: Reading = { ...latest.said, acts: ['chat'], subjects: ['stop'], passages: [] }
  const told = { ...latest, acts: said.acts, said, spoken: NOBODY, doubted: [] }
  return unchanged({ ...off.there, options: undefined }, told)
}
