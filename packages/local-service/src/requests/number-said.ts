import type { MarkedPassage } from '@kavrix/request-reader'

import { countNamed, countTogether } from './marked/counts.ts'
import { fractionIn } from './marked/fractions.ts'
import { sharesIn } from './marked/shares.ts'
import type { Reading } from './reading.ts'

export const countOf = (numbers: MarkedPassage[]): number =>
  countTogether(numbers.map(({ text }) => (fractionIn(text) ? 0 : (countNamed(text) ?? 0))))

export const wordsBehind = (
  { text }: Reading,
  { start, text: { length } }: MarkedPassage,
): string => text.slice(start + length)

/** "2 whatever you want", "two of your choice" */
const ANY =
  /^ ?(?:x )?(?:(?:clips?|ones?) )?(?:whatever|whichever|anything|(?:that )?(?:you|u) (?:like|want|choose|pick|think)|of your (?:own )?(?:choice|choosing)|your (?:choice|pick)|up to you)\b/i
const NEXT = /\b(?:then|after that|plus) $/i
const AND = /\band $/i

/** "The snow and two more", "the hippo song & 2 others", "the rings, and then two short ones" */
export function isBesideStories(said: Reading, number: MarkedPassage): boolean {
  const [before, behind] = [said.text.slice(0, number.start), wordsBehind(said, number)]
  const isOfOthers =
    /^ (?:others?|more|further)\b/i.test(behind) ||
    ANY.test(behind) ||
    (NEXT.test(before) && /^ (?:[\p{L}-]+ )?(?:ones?|clips?)\b/iu.test(behind)) ||
    (AND.test(before) && /^ [\p{L}-]+ ones\b/iu.test(behind))
  const isNamed = said.passages.some(({ mark, start }) => mark === 'wanted' && start < number.start)
  return isNamed && (number.mark === 'further' || isOfOthers)
}

export const OF_THEM = /^ of (?:them|these|those|which|the (?:[\p{L}\d]+ )?ones)\b/iu

const JOINED = /\b(?:and|plus) $|[&+] ?$/i
const ABOUT = /^(?: clip)? (?:about|on|with|where)\b/i

/** "Three clips about the family, and one about the find" are four, but not "…: one about mum and one about dad". */
function areBeside(said: Reading, counts: MarkedPassage[], numbers: MarkedPassage[]): boolean {
  const last = counts.at(-1)
  const next = last && numbers[numbers.indexOf(last) + 1]
  // "5 clips about the farm, some about the cows and one about the barn"
  const isBetween = ({ mark, start }: MarkedPassage): boolean =>
    mark === 'wanted' && start > last!.start && start < next!.start
  return (
    next !== undefined &&
    said.passages.filter(isBetween).length === 1 &&
    counts.every((each) => isOfSome(said, each)) &&
    JOINED.test(said.text.slice(0, next.start)) &&
    ABOUT.test(wordsBehind(said, next))
  )
}

const SOMETHING = /\b(?:and|plus)(?: then| also| maybe| perhaps)* something $/i

/** The number that somebody says, as one or in its parts. */
export function numberIn(said: Reading, numbers: MarkedPassage[]): number | undefined {
  const { text, passages } = said
  // "3 about the bakery, one of them about the oven" are three.
  const whole = numbers.filter((each, at) => at === 0 || !OF_THEM.test(wordsBehind(said, each)))
  const counts = whole.filter(({ mark }) => mark === 'count')
  const totals = counts.filter((each) => passages[passages.indexOf(each) + 1]?.mark !== 'wanted')
  // "One for Instagram and one for YouTube", but "10 clips? No, 3" and "between 3 and 5"
  const isFurther = ({ start }: MarkedPassage): boolean =>
    /(?<!\bbetween \S+ )\band $/i.test(text.slice(0, start))
  const total = countOf(totals.slice(totals.findLastIndex((number) => !isFurther(number))))
  // "3 clips, plus one about the goat"
  const beside = whole.filter(
    ({ mark, start }) => mark !== 'count' && /(?:\bplus|\+) $/i.test(text.slice(0, start)),
  )
  if (total) return total + countOf(beside)
  // "One about the fire, and three funny ones": more than that are no part of it.
  const others = whole.filter((each) => !counts.includes(each))
  const isAll = countOf(others) > countOf(counts) || areBeside(said, counts, whole)
  if (counts.length > 0) return countOf(isAll ? whole : counts)
  const shares = sharesIn(passages)
  // "One for each animal: goats, bees, dog"
  if (whole.length === 0) return shares.reduce((sum, { count }) => sum + count, 0) || undefined
  // "A clip on the power cut, and one on the strike"
  const open = passages.filter(
    ({ mark, start, text: phrase }) =>
      mark === 'wanted' &&
      (start < whole[0]!.start || SOMETHING.test(text.slice(0, start))) &&
      !shares.some((each) => each.phrase === phrase),
  )
  // "One about the goat, one about the bell, and 2 funny ones": whatever counts a thing of its own is no total of the others.
  const isOwn = (each: MarkedPassage): boolean =>
    ANY.test(wordsBehind(said, each)) || isOfSome(said, each)
  const own = whole.every(isOwn) ? whole : whole.filter((each) => ANY.test(wordsBehind(said, each)))
  const sum =
    countOf(whole.filter((each) => !own.includes(each))) +
    own.reduce((all, each) => all + countOf([each]), 0)
  return sum && sum + open.length
}

/** "3 clips about the bakery", "the bakery: 3", but not "3 clips, the bakery and two others" */
export function isOfSome(said: Reading, number: MarkedPassage): boolean {
  const { text, passages } = said
  const at = passages.indexOf(number)
  const [last, next] = [passages[at - 1], passages[at + 1]]
  const before = text.slice(last ? last.start + last.text.length : 0, number.start)
  const behind = wordsBehind(said, number)
  const between = next ? text.slice(number.start + number.text.length, next.start) : behind
  return (
    (next?.mark === 'wanted' &&
      /^(?: (?:best|most \p{L}+|\p{L}{3,}est)|[ \p{L}]* (?:about|on|of|with|for|where))?\s*$/u.test(
        between,
      )) ||
    (last?.mark === 'wanted' && /^\s*[:x×=]?\s*$/.test(before))
  )
}
