import type { MarkedPassage } from '@kavrix/request-reader'

const CLOCK = String.raw`\d+(?::\d\d){1,2}`
const RANGE = String.raw`from ${CLOCK} to ${CLOCK}`
const PARTS = new RegExp(String.raw`\bthe parts? ${RANGE}(?: and ${RANGE})*`, 'gi')
const OUT = new Set(['leftOut', 'unwanted'])

/** "The parts from 2:10 to 2:35 and from 9:01 to 9:30" are two places, however their figures are marked. */
export function withClockParts(passages: MarkedPassage[], text: string): MarkedPassage[] {
  const found = [...text.matchAll(PARTS)].flatMap(({ 0: words, index }) =>
    [...words.matchAll(new RegExp(RANGE, 'gi'))].map((range): MarkedPassage => {
      const start = index + range.index
      const isIn = (each: MarkedPassage): boolean => isWithin(each, { start, text: range[0] })
      const isOut = passages.some((each) => OUT.has(each.mark) && isIn(each))
      const mark = isOut ? 'leftOut' : 'from'
      return { mark, text: range[0], start, likelihood: 1, contrary: 0 }
    }),
  )
  const others = passages.filter((each) => !found.some((part) => isWithin(each, part)))
  return [...others, ...found].toSorted((one, other) => one.start - other.start)
}

type Words = Pick<MarkedPassage, 'start' | 'text'>

const isWithin = (one: Words, other: Words): boolean =>
  one.start < other.start + other.text.length && other.start < one.start + one.text.length
