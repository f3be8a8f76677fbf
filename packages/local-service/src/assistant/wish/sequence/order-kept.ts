/*
 * Splits what a message says about keeping an order from the rest of its words, and lets
 * `wishAfter` read only that rest. The rest is stored as `besideOrderWithin`, which
 * `foreseenInSequence` later reads in place of the whole message.
 */
import { messageLineOf, type Reading } from '../../../requests/index.ts'
import { PROJECT_HEADER } from '../../conversation/latest-text.ts'
import type { WishAfter } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { joinedIn } from '../joined-clips/joined-known.ts'
import { withNothingNew } from '../open-plan/nothing-new.ts'
import { formOf, type Wish } from '../wish.ts'
import { besideOrderWithin } from './order-within.ts'

/** What a clip says keeps its order, whatever else the message wants. */
export function withOrderKept(
  open: Wish,
  written: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  if (PROJECT_HEADER.test(written) || formOf(open) === 'edit') return undefined
  const left = besideOrderWithin(messageLineOf(written), joinedIn(open, facts).length > 0)
  // An empty rest is not undefined: the order was spoken of and nothing else, so the wish goes on
  // with nothing new.
  if (left === undefined) return undefined
  const none = withNothingNew(open, facts)
  const next = left ? wishAfter(open, left) : none
  // Whoever else only calls a clip something has nothing made.
  if (left && next.latest) return { ...next, latest: { ...next.latest, besideOrderWithin: left } }
  const latest = none.latest!
  // Without subjects, no later step can take this message as one about the sequence.
  const said: Reading = { ...latest.said, acts: ['tool'], subjects: [], isAgain: undefined }
  const titled = next.titled && { ...next.titled, isOnly: false }
  return { ...next, titled, latest: { ...latest, acts: said.acts, said, besideOrderWithin: left } }
}
