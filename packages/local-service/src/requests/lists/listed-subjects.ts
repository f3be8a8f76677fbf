import type { MarkedPassage } from '@kavrix/request-reader'

import { doOverlap, rangeOf } from './known-times.ts'

const LINE = /[^⏎]+/g
const ITEM = /^\s*- (?=.*\p{L})/u

const isWanted = ({ mark }: MarkedPassage): boolean => mark === 'wanted'
const isOfSubject = ({ mark }: MarkedPassage): boolean =>
  /^(?:wanted|length|most|least)$/.test(mark)

/** What stands in one list is wanted alike: where most of its lines are subjects, all of them are. */
export function withListedSubjects(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const lines = [...text.matchAll(LINE)]
  const items = lines.flatMap(({ 0: line, index }) => {
    const mark = ITEM.exec(line)?.[0].length
    if (!mark) return []
    const [start, end] = [index + mark, index + line.trimEnd().length]
    const own = passages.filter((each) => doOverlap({ start, end }, rangeOf(each)))
    return { start, text: text.slice(start, end), own }
  })
  const subjects = items.filter(({ own }) => own.some(isWanted)).length
  const isOfSubjects = items.every(({ own }) => own.every(isOfSubject))
  const isOfMost = subjects > 0 && items.length - subjects < Math.max(2, items.length / 2)
  if (!isOfSubjects || !isOfMost) return passages
  const added = items
    .filter(({ own }) => own.length === 0)
    .map((item): MarkedPassage => {
      return { mark: 'wanted', text: item.text, start: item.start, likelihood: 1, contrary: 0 }
    })
  // What a list is called, in the line above it
  const first = lines.findIndex(({ 0: line, index }) => items[0]!.start < index + line.length)
  const isHeading = (each: MarkedPassage): boolean =>
    isWanted(each) &&
    each.start >= (lines[first - 1]?.index ?? Infinity) &&
    each.start < lines[first]!.index
  return [...passages.filter((each) => !isHeading(each)), ...added].toSorted(
    (one, other) => one.start - other.start,
  )
}
