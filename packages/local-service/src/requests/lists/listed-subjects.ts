import type { MarkedPassage } from '@kavrix/request-reader'

import { certainly, doOverlap, endOf, inOrder, rangeOf } from '../marked/passages.ts'

const LINE = /[^⏎]+/g
const ITEM = /^\s*- (?=.*\p{L})/u
const JOINT = /^(?:,? (?:and|&) |, | \()$/i

const isWanted = ({ mark }: MarkedPassage): boolean => mark === 'wanted'
const isOfSubject = ({ mark }: MarkedPassage): boolean =>
  /^(?:wanted|length|most|least)$/.test(mark)

/** A line of a list, with what is marked in it */
type Item = { start: number; text: string; own: MarkedPassage[] }

const isPartOf = (one: MarkedPassage, other: MarkedPassage): boolean =>
  ` ${other.text} `.toLowerCase().includes(` ${one.text} `.toLowerCase())

/** "- Welcome and roll call" is one subject, and so is "- Adding fractions" beside "- Fractions". */
function subjectsIn(item: Item, items: Item[]): MarkedPassage[] {
  const { start, text, own } = item
  const [first, ...others] = own
  if (!first) return [certainly('wanted', text, start)]
  if (!own.every(isWanted)) return own
  const isShared = items.some(
    (other) => other !== item && other.own.some((each) => isPartOf(first, each)),
  )
  if (others.length === 0) return isShared ? [{ ...first, text, start }] : own
  const isOne = others.every((each, at) =>
    JOINT.test(text.slice(endOf(own[at]!) - start, each.start - start)),
  )
  const end = endOf(others.at(-1)!) - start
  const closing = text[end] === ')' ? 1 : 0
  return isOne ? [{ ...first, text: text.slice(first.start - start, end + closing) }] : own
}

/** What stands in one list is wanted alike: where at least half of its lines are subjects, all of them are. */
export function withListedSubjects(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const lines = [...text.matchAll(LINE)]
  const items = lines.flatMap(({ 0: line, index }): Item[] => {
    const mark = ITEM.exec(line)?.[0].length
    if (!mark) return []
    const [start, end] = [index + mark, index + line.trimEnd().length]
    const own = passages.filter((each) => doOverlap({ start, end }, rangeOf(each)))
    return [{ start, text: text.slice(start, end), own }]
  })
  const subjects = items.filter(({ own }) => own.some(isWanted)).length
  const isOfSubjects = items.every(({ own }) => own.every(isOfSubject))
  const isPlain = items.every(({ own }) => own.every(isWanted))
  const least = isPlain ? items.length / 2 : (items.length + 1) / 2
  const isOfMost = subjects > 0 && subjects >= Math.min(least, items.length - 1)
  if (!isOfSubjects || !isOfMost) return passages
  // What a list is called, in the line above it
  const first = lines.findIndex(({ 0: line, index }) => items[0]!.start < index + line.length)
  const isHeading = (each: MarkedPassage): boolean =>
    isWanted(each) &&
    each.start >= (lines[first - 1]?.index ?? Infinity) &&
    each.start < lines[first]!.index
  const listed = items.flatMap(({ own }) => own)
  const others = passages.filter((each) => !isHeading(each) && !listed.includes(each))
  return inOrder([...others, ...items.flatMap((item) => subjectsIn(item, items))])
}
