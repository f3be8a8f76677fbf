import type { MarkedPassage } from '@kavrix/request-reader'

import { tellingStemsIn } from '../../english/words.ts'

const BETWEEN = /,? (?:and|or|nor) |, /gi

/** "Where he falls and cries" is one story. */
const CLAUSE = /\b(?:where|when|how|why|what|who|that|i|you|he|she|it|we|they)\b/i

function partsOf(passage: MarkedPassage): MarkedPassage[] {
  const { text, start } = passage
  const joints = [...text.matchAll(BETWEEN)]
  const starts = [0, ...joints.map(({ 0: joint, index }) => index + joint.length)]
  const ends = [...joints.map(({ index }) => index), text.length]
  const parts = starts.map((from, at) => ({
    ...passage,
    text: text.slice(from, ends[at]),
    start: start + from,
  }))
  const isEachTold = parts.every((part) => tellingStemsIn(part.text).length > 0)
  return isEachTold && !CLAUSE.test(text) ? parts : [passage]
}

/** Who refuses "the operation and Harold" wants neither, also where only one of them is spoken of. */
export const withPartedRefusals = (passages: MarkedPassage[]): MarkedPassage[] =>
  passages.flatMap((passage) => (passage.mark === 'unwanted' ? partsOf(passage) : passage))
