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
import { tellsPlace } from '../clips-together/place-told.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { EXCHANGING } from '../message/giving-way.ts'
import { formOf, type Wish } from '../wish.ts'
import { orderCounted } from './order-told.ts'
import { isOnlyOfSequence, planInSequence } from './plan-in-sequence.ts'

/** "2 more, and the goat at the top" */
const LAST_CLAUSE = /^(.*?\S)((?:,| (?=and ))(?:(?!,| and ).)*)$/is

/** "Swap it for the owl", but not "the other way round" */
const isExchange = (said: Reading): boolean =>
  EXCHANGING.test(said.text) && said.passages.some(({ mark }) => mark === 'wanted')

const changesSet = (said: Reading): boolean => said.subjects.includes('delete') || isExchange(said)

/** Whether words by themselves only tell where a clip is to stand */
const isOfPlace = (text: string, present: Present): boolean =>
  tellsPlace(text) && isOnlyOfSequence(readingOf(text, present))

/** The orders of a message, one that only tells where a clip is to stand by itself */
function ordersIn(text: string, present: Present): { text: string; said: Reading }[] {
  return ordersSaidIn(messageLineOf(text), present)
    .flatMap((part) => {
      const [, head = '', behind = ''] = LAST_CLAUSE.exec(part) ?? []
      const said = readingOf(behind, present)
      const isApart = isOfPlace(behind, present)
        ? !isOnlyOfSequence(readingOf(head, present))
        : isOfPlace(head, present) && changesSet(said)
      return isApart ? [head, behind] : [part]
    })
    .map((part) => ({ text: part, said: readingOf(part, present) }))
}

const isOrder = ({ acts }: Reading): boolean =>
  acts.some((act) => !/^(?:chat|ask|price|place|state)$/.test(act))

/** "The clip should start with the punchline" speaks of what is said in it. */
const WITHIN = /\b(?:start|begin|open|end|finish|clos)\w*\b/i

/** "And something sweet at the end" */
const FURTHER = /\b(?:something|anything|another|more|new)\b/i

/** "Put the ring after the goat" */
const BESIDE = /\b(?:before|after|behind|between|in front of) (?:the|my|clip|number)\b/i

/** The finished clips as they stand after a message that says nothing else than that */
function arrangedBy(there: Wish, line: string, facts: Facts): Wish | undefined {
  const clips = presentOf(there, facts)
  const said = readingOf(line, clips.present)
  const isOfElse = WITHIN.test(line) || FURTHER.test(line)
  const isPlacing = tellsPlace(line) || BESIDE.test(line)
  const isOrder = isOnlyOfSequence(said) && isPlacing && !isOfElse
  const set =
    there.isDone && (isOrder || orderCounted(line, clips.titles))
      ? inOrderOf(said, there.made!, facts)
      : undefined
  if (!set) return undefined
  const latest = changedWish(there, line, facts).latest!
  return {
    ...arranged(there, set, facts),
    latest: { ...latest, acts: ['tool'], isChange: false },
  }
}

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
  const line = messageLineOf(text)
  // What is put together comes in an order of its own.
  if (readingOf(line, present).subjects.includes('join')) return undefined
  const orders = ordersIn(text, present)
  const [ordering, ...more] = orders.filter(({ said }) => isOnlyOfSequence(said))
  const others = orders.filter((each) => each !== ordering)
  // "The first three are enough, and the cow last" only sounds like an order for where they stand.
  const isMore = ordering !== undefined && others.some(({ said }) => changesSet(said))
  const alone = isMore ? undefined : arrangedBy(earlier, line, facts)
  if (alone) return alone
  if (!ordering || more.length > 0 || !others.some(({ said }) => isOrder(said))) return undefined
  const next = wishAfter(earlier, others.map((each) => each.text).join(' '))
  if (next.latest?.isOfUnknown) return undefined
  const plan = planInSequence(next, ordering.text, facts)
  if (plan) return { ...plan, latest: { ...next.latest!, isInSequence: true } }
  const set = next.isArranged ? inOrderOf(ordering.said, next.made!, facts) : undefined
  return set && { ...arranged(there, set, facts), latest: next.latest }
}
