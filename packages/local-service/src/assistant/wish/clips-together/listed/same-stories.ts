import { countNamed, firstOrderOf, isMood, SHAPE } from '../../../../requests/index.ts'
import { namesNone } from '../../named-clips/named-clips.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import type { JoinOrder } from './join-order.ts'
import { isKind, namesListedIn } from './names-listed.ts'
import type { OrdersCut } from './orders-cut.ts'

/** "And then the same three as single clips" */
const SAME_SINGLY =
  /^\W*(?:(?:and|then|plus) )*(?:the same|(?:all |each )?(?:of )?(?:these|those|them))\b[^.!?,;]*\b(?:singl[ey]|singles|separate\w*|individual\w*|on their own|as clips|as (?:an? )?(?:clips?|shorts?|reels?|singles?))\b[^.!?,;]*/iu

const SAME = /\bsame\b/i

/** An order for the stories that another one lists or counts, each as a clip */
function singlesOf({ text }: JoinOrder): string | undefined {
  const names = namesListedIn(text)
  const told = names.filter((name) => tellingIn(name.text).length > 0 && !isKind(name))
  // "The storm and the dog, the dog first" names two.
  const each = new Map(told.map(({ text: own }) => [tellingIn(own).join(' '), own]))
  if (each.size > 1) return `${each.size} clips: ${[...each.values()].join(', ')}`
  const [count] = names.flatMap((name) => countNamed(name.text) ?? [])
  return count === undefined ? undefined : `${count} single clips`
}

/** "One video with all three of them in it", where the single clips are only counted */
function withAllTold(order: JoinOrder, others: string[]): JoinOrder {
  const [name, other] = namesListedIn(order.text)
  const isPointing = name && !other && namesNone(name.text) && !isKind(name)
  const isOfSeveral = ({ count = 0, about }: ReturnType<typeof firstOrderOf>): boolean =>
    Math.max(count, about.length) > 1
  const [clips] = isPointing ? others.map(firstOrderOf).filter(isOfSeveral) : []
  if (!clips) return order
  const names = clips.about.map(({ phrase }) => phrase)
  const told = names.length > 1 ? names.join(', ') : `the ${clips.count} best stories`
  return { ...order, text: order.text.replace(name!.text, told) }
}

/** "The 3 best moments, and then the same three as one film: the goat, the loaf, the ring" names the single ones, too. */
function withSinglesTold(order: string, { text }: JoinOrder): string {
  const { count, about } = firstOrderOf(order)
  const names = namesListedIn(text).filter((name) => !namesNone(name.text) && !SAME.test(name.text))
  return /\bthe same\b/i.test(text) &&
    about.every(({ phrase }) => isMood(phrase)) &&
    names.length === count
    ? `${count} clips: ${names.map((name) => name.text).join(', ')}`
    : order
}

const LOOK_OF_ALL = new RegExp(
  String.raw`^\W*(?:(?:everything|(?:all|both)(?: of (?:them|it|these))?)(?: clips| videos)? )?(?:in )?(?:${SHAPE})(?:,? (?:please|pls|thanks?|thank you|(?:for )?(?:all|both)(?: of (?:it|them))?))*\W*$`,
  'iu',
)

/** "Everything wide" is said of each of them. */
function withLookOfAll(orders: string[]): string[] {
  const looks = orders.filter((order) => LOOK_OF_ALL.test(order))
  const others = orders.filter((order) => !looks.includes(order))
  return others.map((order) => [order.replace(/\W+$/u, ''), ...looks].join(', '))
}

/** The orders of a first message, each of which tells its stories where it only points to those of another one */
export function withSameTold({ joined, others, isFirst }: OrdersCut): OrdersCut {
  const [first] = joined
  const singles = first && singlesOf(first)
  return {
    joined: joined.map((order) => withAllTold(order, others)),
    others: withLookOfAll(others).map((order) =>
      singles ? withSinglesTold(order.replace(SAME_SINGLY, singles), first) : order,
    ),
    isFirst,
  }
}
