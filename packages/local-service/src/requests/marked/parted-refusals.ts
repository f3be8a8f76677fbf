import type { MarkedPassage } from '@kavrix/request-reader'

import { tellingStemsIn } from '../../english/words.ts'

const BETWEEN = /,? (?:and|or|nor) |, /i

/** "Where he falls and cries" is one story. */
const CLAUSE = /\b(?:where|when|how|why|what|who|that|i|you|he|she|it|we|they)\b/i

function partsOf(passage: MarkedPassage): MarkedPassage[] {
  const { text, start } = passage
  const parts = text.split(BETWEEN)
  const isOne = CLAUSE.test(text) || parts.some((part) => tellingStemsIn(part).length === 0)
  return isOne
    ? [passage]
    : parts.map((part) => ({ ...passage, text: part, start: start + text.indexOf(part) }))
}

/** Who refuses "the operation and Harold" wants neither, also where only one of them is spoken of. */
export const withPartedRefusals = (passages: MarkedPassage[]): MarkedPassage[] =>
  passages.flatMap((passage) => (passage.mark === 'unwanted' ? partsOf(passage) : passage))
