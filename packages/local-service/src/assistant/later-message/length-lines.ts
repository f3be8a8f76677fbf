import {
  askedOf,
  isLength,
  lengthNamed,
  type MarkedLength,
  msNamed,
  type PlanLine,
  type Reading,
  type Step,
} from '../../requests/index.ts'
import { shorterFilmMs } from '../film-share.ts'
import type { PresentPlan } from './present.ts'
import { lengthMsAfter } from './steps.ts'

const SLIGHTLY = /\b(?:a (?:little|bit|little bit|tad|touch)|slightly|somewhat)\b/i

/** "90 seconds is the maximum" wants nothing of clips of a minute. */
const isMetBy = ({ mark, text }: MarkedLength, presentMs: number): boolean => {
  const ms = msNamed(text, presentMs)
  return (
    ms !== undefined &&
    ((mark === 'most' && presentMs <= ms) || (mark === 'least' && presentMs >= ms))
  )
}

/** Who asks for 30 seconds once more, where clips last a bit longer, wants them no longer than that. */
function asLimit(length: MarkedLength, presentMs: number, request: string): MarkedLength {
  const { bestMs } = lengthNamed([length], presentMs) ?? {}
  const isRepeated = length.mark === 'length' && bestMs === askedOf(request).length?.bestMs
  return isRepeated && bestMs !== undefined && bestMs < presentMs
    ? { ...length, mark: 'most' }
    : length
}

/** "Make them longer, 20 seconds is nothing", "a minute, 30 seconds is too short": the latter is only told. */
function wantedOf(
  lengths: MarkedLength[],
  step: Step | undefined,
  { present, lengthMs: presentMs }: PresentPlan,
) {
  const isKnown = present.seconds !== undefined || lengths.length > 1
  const isNamed = lengths.some(({ mark }) => mark === 'length')
  const isToldOnly = ({ mark, text }: MarkedLength): boolean => {
    const ms = msNamed(text, presentMs)
    if (ms === undefined || mark === 'longer' || mark === 'shorter') return false
    // "No longer than 30 seconds" is a limit also where they last as long.
    if (mark !== 'length') return isNamed && ms === presentMs
    if (ms === presentMs && isKnown) return true
    if (lengths.length > 1) return false
    return step === 'more' ? ms <= presentMs : step === 'less' && ms >= presentMs
  }
  return lengths.filter((each) => !isToldOnly(each))
}

/** How long they become, and what of it nobody can tell; a whole video that is to be shorter becomes a summary. */
export function lengthLinesOf(said: Reading, request: string, plan: PresentPlan) {
  const { present, lengthMs } = plan
  const isMade = present.state === 'made'
  const { length: step } = said.looks
  const marked = wantedOf(said.passages.filter(isLength), step, plan).map((each) =>
    isMade ? asLimit(each, lengthMs, request) : each,
  )
  const isWhole = present.form === 'edit'
  const isMet = (isMade || isWhole) && marked.every((each) => isMetBy(each, lengthMs))
  const lengths = isMet ? [] : marked
  const told = lengthNamed(lengths, lengthMs)?.phrase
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
