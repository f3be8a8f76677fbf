import type { MarkedPassage, Present } from '@kavrix/request-reader'

import { withoutWhole } from './marked/whole-beside.ts'
import type { Reading } from './reading.ts'
import { numbersIn } from './words/numbers.ts'

/** Below this, a figure may count for nothing. */
const LIKELY = 0.35

/** A figure may count for nothing, but "one" of finished clips is one of them. */
const isDoubted = ({ mark, text, likelihood }: MarkedPassage): boolean =>
  likelihood < LIKELY && mark !== 'results' && mark !== 'some' && numbersIn(text).length > 0

/** What a message says beside what there is; of one film a number can only be a length: "can it be 2?" */
export function clearlySaid(reading: Reading, { form = 'clips' }: Present): Reading {
  const isOfOneFilm = form !== 'clips' && !reading.acts.includes('clips')
  const passages = reading.passages.map((each) =>
    isOfOneFilm && each.mark === 'count' ? { ...each, mark: 'length' as const } : each,
  )
  const clear = withoutWhole(passages, reading.text).filter((each) => !isDoubted(each))
  return { ...reading, passages: clear }
}
