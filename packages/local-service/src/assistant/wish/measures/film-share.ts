import { fractionIn } from '../../../requests/index.ts'

const PART = String.raw`(?:(?:an?|one) )?(?:half|third|quarter|fifth|tenth|\d{1,2} ?(?:%|per ?cent))`
/** "To a third", "half as long" */
const LEFT = new RegExp(
  String.raw`\b(?:to|in) ${PART}(?! (?:an? )?(?:min|sec|hour))|\b${PART} (?:as long|(?:of )?(?:the|its|that) (?:length|time))\b`,
  'i',
)
/** "By a third", "a third shorter" */
const GONE = new RegExp(String.raw`\bby ${PART}|\b${PART} shorter\b`, 'i')

/** "Make this film shorter" leaves about so much of it. */
const USUAL_SHARE = 1 / 3
const LONG_MS = 90_000
/** A summary lasts no longer. */
const LONGEST_MS = 1_800_000

/** How long a whole film becomes that is to be shorter: to 5 seconds, or to whole minutes. */
export function shorterFilmMs(text: string, filmMs: number): number {
  const left = fractionIn(LEFT.exec(text)?.[0] ?? '')
  const gone = fractionIn(GONE.exec(text)?.[0] ?? '')
  const share = left ?? (gone ? 1 - gone : USUAL_SHARE)
  const ms = Math.min(LONGEST_MS, share * filmMs)
  const stepMs = ms > LONG_MS ? 60_000 : 5_000
  return Math.max(stepMs, Math.round(ms / stepMs) * stepMs)
}
