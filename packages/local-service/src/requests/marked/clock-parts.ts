import type { MarkedPassage } from '@kavrix/request-reader'

import { isLength } from './lengths.ts'

const CLOCK = String.raw`\d+(?::\d\d){1,2}`
const RANGE = String.raw`(?:from )?${CLOCK} ?(?:to|until|till|-|–) ?${CLOCK}`
const PARTS = new RegExp(String.raw`${RANGE}(?:(?:,? and |, ?)${RANGE})*`, 'gi')
const OUT = new Set(['leftOut', 'unwanted'])

/**
 * "2:10 to 2:35 and 9:01 to 9:30" are two places, however their figures are marked; where none is marked,
 * they may be hours of a day, and a length may be told so, too.
 */
export function withClockParts(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const found = [...text.matchAll(PARTS)].flatMap(({ 0: words, index }) => {
    const marked = passages.filter((each) => isWithin(each, { start: index, text: words }))
    if (marked.every(isLength)) return []
    const mark = marked.some((each) => OUT.has(each.mark)) ? 'leftOut' : 'from'
    return [...words.matchAll(new RegExp(RANGE, 'gi'))].map((range): MarkedPassage => {
      const start = index + range.index
      return { mark, text: range[0], start, likelihood: 1, contrary: 0 }
    })
  })
  const others = passages.filter((each) => !found.some((part) => isWithin(each, part)))
  return [...others, ...found].toSorted((one, other) => one.start - other.start)
}

type Words = Pick<MarkedPassage, 'start' | 'text'>

const isWithin = (one: Words, other: Words): boolean =>
  one.start < other.start + other.text.length && other.start < one.start + one.text.length
