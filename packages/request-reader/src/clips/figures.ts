import { MARKS } from '../messages/meanings.ts'
import { valueOf } from '../messages/values.ts'

const HIGHEST = 9

/** How many clips, further ones and parts of them a message names, and how many things: each as one of ten. */
export function figuresIn(words: string[], likelihoods: number[][]): number[] {
  const marks = likelihoods.map((each) => MARKS[each.indexOf(Math.max(...each))]!)
  const valuesOf = (mark: (typeof MARKS)[number]): number[] =>
    words
      .flatMap((word, at) => (marks[at] === mark ? Math.floor(valueOf(word) ?? 0) : []))
      .filter(Boolean)
  const sumOf = (values: number[]): number => values.reduce((sum, value) => sum + value, 0)
  const things = marks.filter((mark, at) => mark === 'wanted' && marks[at - 1] !== 'wanted')
  return [
    valuesOf('count').at(-1) ?? 0,
    sumOf(valuesOf('further')),
    sumOf(valuesOf('some')),
    things.length,
  ].flatMap((figure) =>
    Array.from({ length: HIGHEST + 1 }, (_, at) => Number(at === Math.min(figure, HIGHEST))),
  )
}
