import {
  isLength,
  lengthNamed,
  type MarkedLength,
  msNamed,
  type PlanLine,
  type Reading,
} from '../../../requests/index.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { shorterFilmMs } from './film-share.ts'
import { lengthMsAfter } from './steps.ts'

const SLIGHTLY = /\b(?:a (?:little|bit|little bit|tad|touch)|slightly|somewhat)\b/i

/** "They are 20 seconds, I need 40": the length that they have is only told, if it is marked. */
function wantedIn({ passages }: Reading, { present, lengthMs }: PresentPlan) {
  const lengths = passages.filter(isLength)
  const isKnown = present.seconds !== undefined || lengths.length > 1
  const isNamed = lengths.some(({ mark }) => mark === 'length')
  return lengths.filter(({ mark, text }) => {
    const ms = msNamed(text, lengthMs) ?? NaN
    // "No longer than 30 seconds" is a limit also where they last as long.
    return ms !== lengthMs || !(mark === 'length' ? isKnown : isNamed)
  })
}

/** "90 seconds is the maximum" wants nothing of clips of a minute. */
const isMetBy = ({ mark, text }: MarkedLength, { lengthMs, lengthsMs }: PresentPlan): boolean => {
  const ms = msNamed(text, lengthMs) ?? NaN
  return lengthsMs.every((each) => (mark === 'most' ? each <= ms : mark === 'least' && each >= ms))
}

/** "Something in between" lies between what they last, and what they did before. */
function betweenMs(wanted: MarkedLength[], { lengthMs, beforeMs }: PresentPlan) {
  const isNamed = wanted.length === 0 || wanted.some(({ text }) => msNamed(text, lengthMs))
  return isNamed || beforeMs === undefined ? undefined : (lengthMs + beforeMs) / 2
}

/** How long they become. */
export function lengthLinesOf(said: Reading, plan: PresentPlan): PlanLine[] {
  const { present, lengthMs } = plan
  const { length: step } = said.looks
  const wanted = wantedIn(said, plan)
  const isWhole = present.form === 'edit'
  const isMet = present.state === 'made' && wanted.every((each) => isMetBy(each, plan))
  const stepMs = isWhole
    ? step === 'less' && shorterFilmMs(said.text, lengthMs)
    : step && lengthMsAfter(step, lengthMs, SLIGHTLY.test(said.text))
  const ms = betweenMs(wanted, plan) ?? (wanted.length === 0 && stepMs)
  const phrase =
    (isMet ? undefined : lengthNamed(wanted, lengthMs)?.phrase) ??
    (ms ? `about ${Math.round(ms / 1_000)} seconds` : undefined)
  return phrase ? [['Lasting', phrase]] : []
}
