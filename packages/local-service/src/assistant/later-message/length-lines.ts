import {
  askedOf,
  isLength,
  lengthNamed,
  type MarkedLength,
  type PlanLine,
  type Reading,
} from '../../requests/index.ts'
import { shorterFilmMs } from '../film-share.ts'
import type { PresentPlan } from './present.ts'
import { lengthMsAfter } from './steps.ts'

const SLIGHTLY = /\b(?:a (?:little|bit|little bit|tad|touch)|slightly|somewhat)\b/i

/** "90 seconds is the maximum" wants nothing of clips of a minute. */
const isMetBy = (length: MarkedLength, presentMs: number): boolean => {
  const limit = lengthNamed([length], presentMs)
  if (length.mark === 'most') return limit !== undefined && presentMs <= limit.mostMs
  return length.mark === 'least' && limit !== undefined && presentMs >= limit.leastMs
}

/** Who asks for 30 seconds once more, where clips last a bit longer, wants them no longer than that. */
function asLimit(length: MarkedLength, presentMs: number, request: string): MarkedLength {
  const { bestMs } = lengthNamed([length], presentMs) ?? {}
  const isRepeated = length.mark === 'length' && bestMs === askedOf(request).length?.bestMs
  return isRepeated && bestMs !== undefined && bestMs < presentMs
    ? { ...length, mark: 'most' }
    : length
}

/** How long they become, and what of it nobody can tell; a whole video that is to be shorter becomes a summary. */
export function lengthLinesOf(said: Reading, request: string, { present, lengthMs }: PresentPlan) {
  const isMade = present.state === 'made'
  const marked = said.passages
    .filter(isLength)
    .map((each) => (isMade ? asLimit(each, lengthMs, request) : each))
  const isMet = isMade && marked.every((each) => isMetBy(each, lengthMs))
  const lengths = isMet ? [] : marked
  const isWhole = present.form === 'edit'
  const told = lengthNamed(lengths, lengthMs)?.phrase
  const { length: step } = said.looks
  const stepMs = isWhole
    ? step === 'less' && shorterFilmMs(said.text, lengthMs)
    : step && lengthMsAfter(step, lengthMs, SLIGHTLY.test(said.text))
  const phrase = told ?? (stepMs && marked.length === 0 ? `about ${stepMs / 1_000} seconds` : '')
  const lines: PlanLine[] = phrase ? [['Lasting', phrase]] : []
  return {
    lines: isWhole && phrase ? [['As', 'a summary'] satisfies PlanLine, ...lines] : lines,
    isSummary: isWhole && phrase !== '',
    doubted: told ? [] : lengths.map((length) => length.text),
  }
}
