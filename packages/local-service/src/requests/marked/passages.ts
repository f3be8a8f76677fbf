import type { MarkedPassage } from '@kavrix/request-reader'

/** Where something stands in a text */
export type Range = { start: number; end: number }

export const doOverlap = (one: Range, other: Range): boolean =>
  one.start < other.end && one.end > other.start

export const inOrder = <Found extends { start: number }>(all: Found[]): Found[] =>
  all.toSorted((one, other) => one.start - other.start)

export const endOf = ({ start, text }: Pick<MarkedPassage, 'start' | 'text'>): number =>
  start + text.length

export const rangeOf = (passage: MarkedPassage): Range => ({
  start: passage.start,
  end: endOf(passage),
})

export const isPlace = ({ mark }: MarkedPassage): boolean => mark === 'from' || mark === 'leftOut'

/** How many clips there are to be, or some of them */
export const isNumber = ({ mark }: MarkedPassage): boolean => mark === 'some' || mark === 'count'

/** Words whose meaning is told by a rule, and not only likely */
export const certainly = (mark: MarkedPassage['mark'], text: string, start = 0): MarkedPassage => ({
  mark,
  text,
  start,
  likelihood: 1,
  contrary: 0,
})
