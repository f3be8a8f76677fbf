import type { Aspect } from '@kavrix/service-records'

import { firstOrderOf, lengthNamed, messageLineOf, readingOf } from '../../../requests/index.ts'
import { isTold } from '../clips-wanted/there/planned.ts'
import type { Facts } from '../facts.ts'
import { type NewClip, newClipsIn } from '../films-meant/films-of-new.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { withNewLooking } from '../open-plan/new-looking.ts'
import { formOf, type Wish } from '../wish.ts'
import { countOf, type Item, itemsIn } from './items-said.ts'

/** The shapes and the length that an item tells, and whether these shapes come beside that of the others */
function lookOf({ looks }: Item): {
  aspects: Aspect[]
  lasting?: string
  isBeside: boolean
} {
  const lengths = looks.flatMap((look) => look.lengths)
  return {
    aspects: [...new Set(looks.flatMap(({ aspects }) => aspects))],
    lasting: lengthNamed(lengths)?.phrase,
    isBeside: looks.some(({ aspects, isBeside }) => isBeside && aspects.length > 0),
  }
}

const isLooking = ({ looks, isWhole }: Item): boolean => looks.length > 0 || isWhole

/** Whether some are to look otherwise than others: "4 clips, the tractor in wide" is said of that one. */
function areApart(items: Item[], total = 0): boolean {
  const looking = items.filter(isLooking)
  const [only, other] = looking
  const looks = looking.map((item) => ({ ...lookOf(item), isWhole: item.isWhole }))
  return (
    looks.some(({ isBeside }) => isBeside) ||
    new Set(looks.map((each) => JSON.stringify(each))).size > 1 ||
    (!other && only?.isInOne === true && countOf(items) < total) ||
    looking.some(({ isCalled }) => isCalled)
  )
}

/** What is left where a look stood between others */
const LEFT = /\([\s,;]*\)|(?<=[,;:]\s*)[,;:](?=\s|$)|(?:[,;:]|\s[-–—])\s*(?=[.!?;)]|$)/g

/** The same order without the looks that its items have of their own */
const withoutLooks = (text: string, items: Item[]): string =>
  [...new Set(items.flatMap(({ looks }) => looks))]
    .toSorted((one, other) => other.start - one.start)
    .reduce((left, { start, end }) => left.slice(0, start).trimEnd() + left.slice(end), text)
    .replaceAll(LEFT, '')

/** What tells of which item a new clip is: its topic, or else what is said in it */
const toldIn = ({ told }: NewClip, facts: Facts): string[] =>
  tellingIn(told.topics?.[0] ?? (isTold(told) ? facts.saidWithin(told) : ''))

/** The item that each new clip is of: the one that names it, or else the next one */
function itemsOf(plan: Wish, items: Item[], facts: Facts): (Item | undefined)[] {
  const rest = items.find(({ count }) => count === Infinity)
  const left = items.flatMap((item) => (item === rest ? [] : Array<Item>(item.count).fill(item)))
  const named = newClipsIn(plan).map((clip) => {
    const stems = toldIn(clip, facts)
    const at = left.findIndex(({ words }) => stems.some((stem) => tellingIn(words).includes(stem)))
    return at < 0 ? undefined : left.splice(at, 1)[0]
  })
  return named.map((item) => item ?? left.shift() ?? rest)
}

/**
 * A first message that tells how some of its clips are to look, and others otherwise: they are planned by what they are to
 * show, and then each gets its look.
 */
export function wishOfItems(
  earlier: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, order: string) => Wish,
): Wish | undefined {
  if (earlier.goal) return undefined
  const said = readingOf(messageLineOf(text), { state: 'none' })
  const { items, total, isOfNumbers } = itemsIn(said)
  // Of clips that may show anything, numbers and shapes are told with the order itself.
  const isOther =
    isOfNumbers &&
    (said.passages.some(({ mark }) => /^(?:unwanted|from|leftOut|other)$/.test(mark)) ||
      !items.some((item) => lookOf(item).lasting))
  if (isOther || !areApart(items, total)) return undefined
  // "A reel of 90 seconds altogether, four guests, square. The vet has to be last" lists no clips.
  if (firstOrderOf(said.text).form === 'summary') return undefined
  const order = isOfNumbers ? `${countOf(items)} clips` : withoutLooks(said.text, items)
  if (order === said.text) return undefined
  const count = countOf(items.filter((item) => isLooking(item) && item.count < Infinity))
  // What a long message leaves open, its items tell by themselves.
  const list = `${countOf(items)} clips: ${items.map(({ words }) => words).join(', ')}`
  const plan = (countOf(items) < Infinity ? [order, list] : [order])
    .values()
    .map((each) => wishAfter(earlier, each))
    .find((each) => !each.isDone && formOf(each) === 'clips' && newClipsIn(each).length >= count)
  return (
    plan &&
    withNewLooking(
      plan,
      itemsOf(plan, items, facts).map((item) => item && lookOf(item)),
    )
  )
}
