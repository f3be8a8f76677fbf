import { SECOND } from './times.ts'

/** A point of a film: behind a share of its length, by so much; or where some words are said. */
export type Point = {
  share: number
  ms: number
  said?: string
  /** The part begins behind these words, or ends before them. */
  isBeside?: true
}
export type Span = { from: Point; to: Point }

/** Whether it takes somebody's words to find a part. */
export const isOfWords = ({ from, to }: Span): boolean => (from.said ?? to.said) !== undefined

export const START: Point = { share: 0, ms: 0 }
export const END: Point = { share: 1, ms: 0 }
/** As long as a clip that nobody has told the length of */
export const USUAL_MS = 30 * SECOND
export const pointAt = (ms: number): Point => ({ share: 0, ms })

/** What times tell of a film, with where that stands in a text. */
export type TimedSpan = Span & {
  start: number
  end: number
  /** Only where it begins is told. */
  isPoint?: true
}

/** What may stand between the two points of a part, beside words */
export const SIGN = String.raw`[\s"'()[\]|,;/:=–—~→>.…-]`
export const OPENING = '(?:the )?(?:very )?(?:start|beginning)'
export const CLOSING = '(?:the )?(?:very )?(?:end|finish)'
/** Between the times of a part, in the languages of the application and next to them */
export const UNTIL =
  'to|until|till?|thru|through|up to|out|ends?|ending|stops?|finish|bis|tot|a|à|al|alle|até|hasta|fino a'
