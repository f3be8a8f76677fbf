import type { Act, MarkedPassage, Present } from '@kavrix/request-reader'

import { tellingStemsIn } from '../english/words.ts'
import { quotedIn } from './cut-pieces.ts'
import { ordersWithFilms } from './films-alike.ts'
import { countNamed } from './marked/counts.ts'
import { isWithinLength } from './marked/lengths-counted.ts'
import { clipsOrdered } from './ordered-clips.ts'
import { isOnlyAsking } from './parted-questions.ts'
import { readingOf } from './read-message.ts'
import type { Reading } from './reading.ts'
import { namesPartOfClip } from './words/parts-of-clips.ts'

const ALL_SHAPES =
  /\b(?:all|every|each)(?: of the)?(?: possible| available)?(?: three| 3)? (?:shape|format|size|aspect ratio)s?\b/i

/** What comes in the place of a clip, and the clip, are told by one order. */
const IN_PLACE = /^\W*(?:instead of|in place of)\b/i

const withPlaces = (orders: string[]): string[] =>
  orders.reduce<string[]>(
    (all, order) =>
      IN_PLACE.test(order) && all.length > 0
        ? [...all.slice(0, -1), all.at(-1)! + order]
        : [...all, order],
    [],
  )

const AND = /(?:^|(?<=\W))(?:and|n|then|plus)?\W*$/i

/** An order without what joins it to the next one */
export const withoutJoin = (order: string): string => order.replace(AND, '').trim()

/** Where another order may begin that the one before it doesn't need */
const BETWEEN =
  /(?<=(?<!\b(?:mrs?|ms|dr|st))[.!?]\s+)(?=\S)|(?<=\band )(?=(?:all|both|each|every\w*)\b)/gi

const has = ({ passages }: Reading, mark: MarkedPassage['mark']): boolean =>
  passages.some((each) => each.mark === mark)

/** "One more: the beach" lacks nothing, but "two more" may say next what they are about. */
function isWhole(before: Reading): boolean {
  const topics = before.passages.filter(({ mark }) => mark === 'wanted').length
  const count = before.passages.flatMap(({ mark, text }) =>
    mark === 'further' || mark === 'count' ? (countNamed(text) ?? []) : [],
  )
  return topics > 0 && count.reduce((sum, each) => sum + each, 0) <= topics
}

/** "And is there anything about the dog?" may be read as a wish, too. */
const isAsking = (said: Reading): boolean =>
  isOnlyAsking(said) || (said.acts.includes('ask') && /\?\W*$/.test(said.text))

/** "Just add the suitcases", but not "add the sentence about the nun" */
const ADDING = /^\W*(?:(?:and|just|please|then|also|oh)\b\W*)*add (?:the|my|our|one|an?|two|\d)\b/i

/** Whether what comes next says nothing of what was ordered before it */
function isOfItsOwn(before: Reading, next: Reading): boolean {
  if ([before, next].some(({ acts }) => acts.length === 0 || acts.includes('chat'))) return false
  const orders = [before, next].filter((each) => !isAsking(each))
  // "No politics, and is there any?" asks of what it refuses, and "throw her out" may speak of what was asked.
  if (orders.length === 1)
    return orders[0]!.passages.some(
      ({ mark, text }) => mark !== 'unwanted' && tellingStemsIn(text).length > 0,
    )
  if (ADDING.test(next.text) && !namesPartOfClip(next.text)) return has(next, 'wanted')
  if (!before.acts.includes('more')) return false
  const isFurther = next.acts.includes('more') && has(next, 'wanted') && !has(next, 'some')
  const isOfAll = next.looks.aspect !== undefined && next.passages.length === 0
  return isOfAll || (isFurther && isWhole(before))
}

/** Nobody orders more things at once: what seems to is read as a whole. */
export const MOST_ORDERS = 16

/** What was read as one order, parted where each part is one by itself */
function partedOrder(order: string, present: Present): string[] {
  const starts = [0, ...[...order.matchAll(BETWEEN)].map(({ index }) => index)]
  if (starts.length > MOST_ORDERS) return [order]
  return starts
    .map((start, at) => order.slice(start, starts[at + 1]))
    .reduce<string[]>((all, part) => {
      const last = all.at(-1)
      if (last === undefined) return [part]
      const isOwn = isOfItsOwn(readingOf(last, present), readingOf(part, present))
      return isOwn ? [...all, part] : [...all.slice(0, -1), last + part]
    }, [])
}

/** Where something else may be ordered, but not between the names of "1, 2, and 3" */
const JOINT = /(?<=\s)(?=but\b)|(?<=,\s)(?=(?:and|then|plus)\b(?! (?:clip |number )?\d))/gi

const isOut = ({ subjects }: Reading): boolean => subjects.includes('delete')
const isOfLook = ({ looks }: Reading): boolean => (looks.aspect ?? looks.length) !== undefined

/** "But without the pilot's sentence about the biscuit" */
const isOfPart = ({ text, passages }: Reading): boolean =>
  namesPartOfClip(text) && passages.every(({ mark }) => mark === 'unwanted')

const NEW = new Set<Act>(['more', 'others'])

/** What goes gets no look: "these two square, but drop the last" is two orders. */
function withGoingApart(order: string, present: Present): string[] {
  const joints = [...order.matchAll(JOINT)]
  if (joints.length === 0) return [order]
  const whole = readingOf(order, present)
  if (!isOfLook(whole)) return [order]
  for (const { index } of joints) {
    const parts = [order.slice(0, index), order.slice(index)]
    const read = parts.map((part) => readingOf(part, present))
    const ofLook = read.findIndex((each) => isOfLook(each) && !isOut(each))
    const other = read[1 - ofLook]
    const isGoing = other && !isOfLook(other) && other.passages.some(({ mark }) => mark !== 'kept')
    if (isGoing && (isOut(other) || isOut(whole) || isOfPart(other))) return parts
  }
  return [order]
}

/** What an order does that goes with no other one */
function ownKindOf({ acts, subjects, passages }: Reading): string | undefined {
  const isOf = (mark: MarkedPassage['mark']): boolean => passages.some((each) => each.mark === mark)
  if (subjects.includes('back')) return 'back'
  const isNaming = isOf('results') || isOf('wanted')
  const isCut = subjects.includes('cut') || (isNaming && isOf('unwanted'))
  if (acts.some((act) => NEW.has(act))) return isCut ? undefined : 'new'
  return isCut ? 'cut' : undefined
}

/** "Bring back the goat, but end it with the hat" speaks of the same clip, and "the van back how it was" of its own. */
const POINTING = /(?<!\b(?:how|as|what|like|way) )\b(?:it|its|them|their|those|that one)\b/i

/** "Something funny for the goat, and the van back as it was" is two orders, and so is "the goat without the joke, and one about the sea". */
function withKindsApart(order: string, present: Present): string[] {
  const kindOf = (part: string): string | undefined => ownKindOf(readingOf(part, present))
  for (const { index } of order.matchAll(JOINT)) {
    const parts = [order.slice(0, index), order.slice(index)]
    const [kind, next] = parts.map(kindOf)
    if (kind && next && kind !== next && !POINTING.test(parts[1]!)) return parts
  }
  return [order]
}

const ENDING = /[.!?;]\W*$/

/** "The square dog one, and the last one out": a shape within the name of a clip orders nothing. */
function isName(part: string, present: Present): boolean {
  const { passages } = readingOf(part, present)
  const left = passages.reduce((text, each) => text.replace(each.text, ''), part)
  const isOfClips = passages.length > 0 && passages.every(({ mark }) => mark === 'results')
  return isOfClips && !ENDING.test(part) && !left.replace(AND, '').trim()
}

const withNames = (orders: string[], present: Present): string[] =>
  orders.reduce<string[]>((all, order) => {
    const last = all.at(-1)
    return last !== undefined && present.state === 'made' && isName(last, present)
      ? [...all.slice(0, -1), last + order]
      : [...all, order]
  }, [])

/** "Could they also | be delivered wide?" */
const GOING_ON = /^(?:be|been|being)\b/i

/**
 * The orders of a message, which are all of its text: none begins within a word, a length or a quote, and what only
 * names clips or joins two orders belongs to the latter.
 */
export function ordersSaidIn(text: string, present: Present): string[] {
  const quotes = quotedIn(text)
  const orders: string[] = []
  let start = 0
  const parts = ordersWithFilms(text, present)
  if (parts.length > MOST_ORDERS) return [text]
  for (const part of parts) {
    const isWithin =
      /\S$/.test(text.slice(0, start)) ||
      GOING_ON.test(part) ||
      isWithinLength(text, start) ||
      quotes.some((quote) => quote.start <= start && start < quote.end)
    const last = orders.at(-1)
    if (last !== undefined && (isWithin || !last.replace(AND, '').trim()))
      orders.splice(-1, 1, last + part)
    else orders.push(part)
    start += part.length
  }
  return withNames(
    orders
      .flatMap((order) => partedOrder(order, present))
      .flatMap((order) => withGoingApart(order, present))
      .flatMap((order) => withKindsApart(order, present)),
    present,
  )
}

/** "Do the first one, and the last one, in square": who only names a clip orders with what comes next. */
function isOnlyNaming(names: MarkedPassage[], part: Reading, ofAll: Act[]): boolean {
  const { looks, subjects, acts } = part
  const { aspect, length, level } = looks
  return (
    names.length > 0 &&
    names.every(({ mark }) => mark === 'results') &&
    [aspect, length, level, ...subjects].every((each) => each === undefined) &&
    acts.every((act) => act === 'change' || (NEW.has(act) && !ofAll.includes(act)))
  )
}

/** The orders of a message about finished clips, each as if somebody had sent it by itself. */
export function partsOf(text: string, present: Present): string[] {
  const isOfClips = present.form === 'clips' || present.form === 'teaser'
  if (present.state !== 'made' || !isOfClips) return [text]
  const [all] = ALL_SHAPES.exec(text) ?? []
  if (all) return [text.replace(all, 'square'), 'wide', 'upright']
  const reading = readingOf(text, present)
  const { acts, passages, looks } = reading
  // "Two more, one about the app and one about the dog" are two, and not two and one.
  const isOfNew = !looks.aspect && passages.every(({ mark }) => !/results|kept/.test(mark))
  if (isOfNew && clipsOrdered(reading).isCounted) return [text]
  const orders: string[] = []
  let [open, start] = ['', 0]
  for (const part of withPlaces(ordersSaidIn(text, present))) {
    const end = start + part.length
    const names = passages.filter((each) => each.start >= start && each.start < end)
    open += part
    start = end
    // "3 more. Not the storm": what only says what stays out is no order by itself.
    if (orders.length > 0 && names.length > 0 && names.every(({ mark }) => mark === 'unwanted')) {
      orders.push(orders.pop()! + open)
      open = ''
      continue
    }
    if (
      !part.replace(AND, '').trim() ||
      isOnlyNaming(names, readingOf(open.replace(AND, ''), present), acts)
    )
      continue
    orders.push(open)
    open = ''
  }
  if (orders.length === 0) return [text]
  return open.replace(AND, '').trim() ? [...orders, open] : orders
}
