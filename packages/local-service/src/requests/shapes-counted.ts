import type { MarkedPassage } from '@kavrix/request-reader'

import { countNamed } from './marked/counts.ts'
import type { Reading } from './reading.ts'
import { shapesSaidIn } from './words/shapes-of-each.ts'

const isNumber = ({ mark }: MarkedPassage): boolean => mark === 'count' || mark === 'some'

const CLAUSE = /[^.,;:!?()⏎]*$/
/** "Two of them in wide", "1 clip upright" */
const COUNTING = /^[\p{L}\d]+(?: (?:of|them|these|in|as|an?|for|are|is|clips?|ones?|videos?))* $/iu
/** "The queue wide", but not "all of them wide" */
const NAME = /^(?:the|my|our|his|her|their) (?!(?:rest|others?|first|last|whole|clips?)\b)[^,]+$/i

/**
 * "2 upright, the queue wide" are three: numbers that only count in which shape so many come are parts of the whole. Nothing
 * where a number counts anything else, or a shape is said of all.
 */
export function countedByShape({ text, passages }: Reading): number | undefined {
  const shapes = shapesSaidIn(text)
  const numbers = passages.filter(isNumber)
  if (numbers.length === 0 || new Set(shapes.map(({ aspect }) => aspect)).size < 2) return undefined
  const parts = shapes.map(({ start }, at) => {
    const from = shapes[at - 1]?.end ?? 0
    const [clause = ''] = CLAUSE.exec(text.slice(from, start)) ?? []
    const own = numbers.filter((each) => each.start >= from && each.start < start)
    // "Two for the club: the bull wide" counts no wide ones.
    const isOfShape = own.every((each) => COUNTING.test(text.slice(each.start, start)))
    return { own, isOfShape, isName: NAME.test(clause.trim().replace(/^(?:and|but) /i, '')) }
  })
  const counted = parts.flatMap(({ own }) => own)
  const isOfAll = parts.some(
    ({ own, isOfShape, isName }) => !isOfShape || own.length > 1 || (own.length === 0 && !isName),
  )
  if (isOfAll || counted.length < numbers.length) return undefined
  const sum = counted.reduce((all, each) => all + (countNamed(each.text) ?? 0), 0)
  // "The orange for phones, the cow for YouTube, so one upright and one wide" says it twice.
  return counted.length > 1 ? sum : sum + parts.filter(({ own }) => own.length === 0).length
}
