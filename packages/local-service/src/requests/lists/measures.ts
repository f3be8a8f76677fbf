import type { MarkedPassage } from '@kavrix/request-reader'

import { certainly, doOverlap, rangeOf } from '../marked/passages.ts'
import { LONGEST_CLIP_MS } from '../words/asked-length.ts'
import type { PartList } from './parts.ts'
import type { Span } from './points.ts'
import { MINUTE, SECOND, timesIn } from './times.ts'

export const isMeasure = ({ mark }: MarkedPassage): boolean => /^(?:length|most|least)$/.test(mark)

/** Nobody calls 10 seconds and ten minutes one length. */
const MOST_APART = 6

/** "10:00 to 12:00" may tell how long a summary is to be, and "12:00 to 12:45" nothing of the kind. */
const mayBeLength = ({ from, to }: Span): boolean =>
  from.share === to.share &&
  to.ms < from.ms * MOST_APART &&
  (to.ms <= LONGEST_CLIP_MS || [from, to].every(({ ms }) => ms % MINUTE === 0))

/** Nobody wants a clip of 16 to 56 seconds. */
const isRound = ({ from, to }: Span): boolean =>
  [from, to].every(({ ms }) => ms % (5 * SECOND) === 0)

const LASTING = /^ (?:long|each|per|max|tops)\b/i
/** A single part is never several clips: "make them 0:45 to 1:00". */
const SEVERAL =
  /\b(?:them|they|these|those|all|both) (?:(?:to|be|are|should|last|run|about|around) )*$/i

/** "Four clips, 1:00 to 1:30": where one of two times tells a length, both do. */
export function measureIn(
  [list, ...further]: PartList[],
  passages: MarkedPassage[],
  text: string,
): MarkedPassage | undefined {
  const [part, ...others] = list?.parts ?? []
  if (!list || !part || further.length > 0 || others.length > 0 || !mayBeLength(part))
    return undefined
  const { start, end } = list
  const whole = text.slice(start, end)
  const [from, to, ...more] = timesIn(whole)
  const isRange = from && to && from.kind === to.kind && more.length === 0
  const isLength =
    LASTING.test(text.slice(end)) ||
    SEVERAL.test(text.slice(0, start)) ||
    (isRound(part) && passages.some((each) => isMeasure(each) && doOverlap(list, rangeOf(each))))
  return isRange && isLength ? certainly('length', whole, start) : undefined
}

export const withMeasure = (passages: MarkedPassage[], measure: MarkedPassage): MarkedPassage[] => [
  ...passages.filter((each) => !doOverlap(rangeOf(measure), rangeOf(each))),
  measure,
]
