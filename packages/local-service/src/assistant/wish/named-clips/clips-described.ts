import {
  EXCEPTING,
  msNamed,
  type Present,
  readingOf,
  SHAPE,
  shapeIn,
} from '../../../requests/index.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { Results } from '../facts.ts'

const ALL = String.raw`\b(?:everything|anything|whatever|what|all(?: of them| (?:the )?(?:ones|clips|videos))?|(?:the|any|those) (?:ones|clips|videos))`
const IS = String.raw`(?:(?: that| which)?(?:['’]?s| is| are))`
const LENGTH = String.raw`(?:over|above|under|below|(?:longer|more|shorter|less) than) \d+ ?\w+`
const DESCRIBED = new RegExp(`${ALL}(${IS})? (?:(?:in )?${SHAPE}\\b|${LENGTH})`, 'gi')
const SHORTER = /\b(?:under|below|shorter|less)\b/i

const EXCEPT = new RegExp(String.raw`,? ${EXCEPTING} `, 'i')

const LIST = new Intl.ListFormat('en-GB')

/** What anybody writes who means the clips at these places: "clips 1, 3 and 9" */
export function clipsNumbered(places: number[]): string {
  const [place, other] = places
  if (place === undefined) return ''
  return other === undefined
    ? filled(REPLIES.which.name, { number: place + 1 })
    : `clips ${LIST.format(places.map((at) => String(at + 1)))}`
}

/** The places of the clips that have the shape, or the length, of which some words speak */
function placesFitting(words: string, { titles, shapes, lengthsMs = [] }: Results): number[] {
  const shape = shapeIn(words)
  const ms = msNamed(words, 0) ?? 0
  const isFitting = (at: number): boolean =>
    shape ? shapes[at] === shape : SHORTER.test(words) === lengthsMs[at]! < ms
  return [...titles.keys()].filter(isFitting)
}

/**
 * "Kick out everything that's wide": whoever tells clips by their shape or length wants none to get it. They are called
 * by their numbers; "everything wide" means them only where clips go.
 */
export function withDescribed(text: string, results: Results, present: Present): string {
  const numbered = (isSure: boolean): string =>
    text.replaceAll(DESCRIBED, (words: string, is?: string) => {
      const places = is || !isSure ? placesFitting(words, results) : []
      const names = places.map((at) => filled(REPLIES.which.name, { number: at + 1 }))
      return names.join(' and ') || words
    })
  const all = numbered(false)
  // "Clip 2, except the first one" sounds as if something were to go.
  const order = all.split(EXCEPT)[0]!
  const isOut = all !== text && readingOf(order, present).subjects.includes('delete')
  return isOut ? all : numbered(true)
}
