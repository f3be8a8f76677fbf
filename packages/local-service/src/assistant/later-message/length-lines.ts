import {
  isLength,
  lengthNamed,
  type MarkedLength,
  msNamed,
  type PlanLine,
  type Reading,
} from '../../requests/index.ts'
import { shorterFilmMs } from '../film-share.ts'
import type { PresentPlan } from './present.ts'
import { lengthMsAfter } from './steps.ts'

const SLIGHTLY = /\b(?:a (?:little|bit|little bit|tad|touch)|slightly|somewhat)\b/i

/**
 * "Make them longer, 20 seconds is nothing", "a minute, 30 seconds is too short": the latter is only told,
 * as far as there is a length to speak of.
 */
function wantedIn({ passages, looks }: Reading, { present, lengthMs }: PresentPlan) {
  const lengths = passages.filter(isLength)
  const isKnown = present.seconds !== undefined || lengths.length > 1
  const isNamed = lengths.some(({ mark }) => mark === 'length')
  return lengths.filter(({ mark, text }) => {
    const ms = msNamed(text, lengthMs) ?? NaN
    // "No longer than 30 seconds" is a limit also where they last as long.
    if (mark !== 'length') return !isNamed || ms !== lengthMs
    const isToldOnly = looks.length === 'more' ? ms <= lengthMs : looks.length && ms >= lengthMs
    return !isKnown || (ms !== lengthMs && !isToldOnly)
  })
}

/** "90 seconds is the maximum" wants nothing of clips of a minute. */
const isMetBy = ({ mark, text }: MarkedLength, presentMs: number): boolean => {
  const ms = msNamed(text, presentMs) ?? NaN
  return mark === 'most' ? presentMs <= ms : mark === 'least' && presentMs >= ms
}

/** How long they become. */
export function lengthLinesOf(said: Reading, plan: PresentPlan): PlanLine[] {
  const { present, lengthMs } = plan
  const { length: step } = said.looks
  const wanted = wantedIn(said, plan)
  const isWhole = present.form === 'edit'
  const isMet = present.state === 'made' && wanted.every((each) => isMetBy(each, lengthMs))
  const stepMs = isWhole
    ? step === 'less' && shorterFilmMs(said.text, lengthMs)
    : step && lengthMsAfter(step, lengthMs, SLIGHTLY.test(said.text))
  const phrase =
    (isMet ? undefined : lengthNamed(wanted, lengthMs)?.phrase) ??
    (stepMs && wanted.length === 0 ? `about ${stepMs / 1_000} seconds` : undefined)
  return phrase ? [['Lasting', phrase]] : []
}
