import type { MarkedPassage } from '@kavrix/request-reader'

import { ORDINALS } from './marked/numbers.ts'
import { looksIn, shapeIn } from './words/looks.ts'

export type Span = { start: number; end: number }

/** Where one order may end and the next begin; most often it is only a list or a reason. */
const JOINT =
  /(?<=[.!?;\u23ce])\s+|,\s+(?:(?:and|but|then|plus|also)\s+)*|\s+(?:and|but|then|plus|&|n(?= (?:gimme|give|get|make|add|swap|drop|an?|one)\b))\s+(?:(?:then|also)\s+)?/giu
const POLITE = /^\W*(?:thanks?|thank you|thx|cheers|please|pls)\b(?: \p{L}+){0,3}\W*$/iu
const CLIP = String.raw`(?:${ORDINALS.join('|')}|last|newest|middle|ones?|clips?|others?|rest|two|three|four|five|number)`
/** "Swap 2 and 4", but not "30 is the limit" and "in 2 minutes" */
const PLACE =
  /(?<![\d:.])\b[1-9]\b(?![:.]\d| ?(?:(?:s|secs?|seconds?|m|mins?|minutes?|hours?|credits?)\b|%))/i
const FURTHER = /\b(?:more|another|new|extra)\b/i
const NAMING = new RegExp(
  String.raw`\b${CLIP}\b|${FURTHER.source}|\b(?:everything|all|both)\b`,
  'i',
)
const hasLook = (text: string): boolean =>
  shapeIn(text) !== undefined || looksIn(text).length !== undefined

const isNaming = (text: string): boolean => NAMING.test(text) || PLACE.test(text) || hasLook(text)

/** The parts of a message that each say something of clips; what names none belongs to the one before it. */
export function clausesIn(text: string, passages: MarkedPassage[]): Span[] {
  const wordsOf = ({ start, end }: Span): string => text.slice(start, end)
  /** "2 and 5" name clips, in one passage or in two. */
  const isOfNames = ({ index, 0: joint }: RegExpExecArray): boolean =>
    passages.some(
      ({ mark, start, text: words }) =>
        (start < index && start + words.length > index) ||
        (mark === 'results' &&
          start === index + joint.length &&
          /^\d$/.test(words) &&
          /\S/.test(joint)),
    )
  const joints = [...text.matchAll(JOINT)].filter((joint) => !isOfNames(joint))
  const starts = [0, ...joints.map(({ index, 0: joint }) => index + joint.length)]
  const pieces = starts
    .map((start, at): Span => ({ start, end: joints[at]?.index ?? text.length }))
    .filter((piece) => !POLITE.test(wordsOf(piece)))
  const clauses: Span[] = []
  for (const piece of pieces) {
    const before = clauses.at(-1)
    if (before && (!isNaming(wordsOf(before)) || !isNaming(wordsOf(piece)))) before.end = piece.end
    else clauses.push({ ...piece })
  }
  return clauses
}
