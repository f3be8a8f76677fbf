import {
  messageLineOf,
  ordersSaidIn,
  type Present,
  type Reading,
  readingOf,
} from '../../../requests/index.ts'
import { arranged } from '../clip-set/arranged.ts'
import { inOrderOf } from '../clip-set/clips-ordered.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { tellsPlace } from '../clips-together/order-said.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { formOf, type Wish } from '../wish.ts'
import { isOnlyOfSequence, planInSequence } from './plan-in-sequence.ts'

/** "2 more, and the goat at the top" */
const LAST_CLAUSE = /,\s+(?=[^,]*$)/

/** The orders of a message, one that only tells where a clip is to stand by itself */
function ordersIn(text: string, present: Present): { text: string; said: Reading }[] {
  return ordersSaidIn(messageLineOf(text), present)
    .flatMap((part) => {
      const end = LAST_CLAUSE.exec(part)
      const behind = part.slice((end?.index ?? 0) + 1)
      const isApart =
        end !== null &&
        tellsPlace(behind) &&
        !readingOf(part, present).subjects.includes('sequence') &&
        isOnlyOfSequence(readingOf(behind, present))
      return isApart ? [part.slice(0, end.index + 1), behind] : [part]
    })
    .map((part) => ({ text: part, said: readingOf(part, present) }))
}

const isOrder = ({ acts }: Reading): boolean =>
  acts.some((act) => !/^(?:chat|ask|price|place|state)$/.test(act))

/** What else a message wants that tells in which order clips are to stand is done first, and then they stand so. */
export function wishInSequence(
  earlier: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, text: string) => Wish,
): Wish | undefined {
  const there = thereIn(earlier)
  if (!there || formOf(there) !== 'clips' || formOf(earlier) !== 'clips') return undefined
  const { present } = presentOf(there, facts)
  // What is put together comes in an order of its own.
  if (readingOf(messageLineOf(text), present).subjects.includes('join')) return undefined
  const orders = ordersIn(text, present)
  const [ordering, ...more] = orders.filter(({ said }) => isOnlyOfSequence(said))
  const others = orders.filter((each) => each !== ordering)
  if (!ordering || more.length > 0 || !others.some(({ said }) => isOrder(said))) return undefined
  const next = wishAfter(earlier, others.map((each) => each.text).join(' '))
  if (next.latest?.isOfUnknown) return undefined
  const plan = planInSequence(next, ordering.text, facts)
  if (plan) return { ...plan, latest: { ...next.latest!, isInSequence: true } }
  const set = next.isArranged ? inOrderOf(ordering.said, next.made!, facts) : undefined
  return set && { ...arranged(there, set, facts), latest: next.latest }
}
