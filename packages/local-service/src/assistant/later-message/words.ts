import { AMOUNT_IN_WORDS, amountOf } from '../../requests/index.ts'

export const UNIT = String.raw`(?:s|secs?|seconds?|m|mins?|minutes?)`
/** No year, and nothing with a colon or a comma in it */
const NUMBER = String.raw`(?:\d{1,3}(?!\d|[:.,]\d|%)|${AMOUNT_IN_WORDS})`

/** "45 seconds", "a minute", "half a minute" */
export const lengthAs = (name: string): string =>
  String.raw`(?:(?<${name}>half an?|an?|${NUMBER})[ -]?(?<${name}Unit>${UNIT})\b)`
/** The same, or a number that may count clips. */
export const FIGURE = String.raw`(?:(?:half an?|an?|${NUMBER})[ -]?${UNIT}\b|${NUMBER}\b)`

export function secondsIn(amount: string, unit: string): number {
  const number = /^half/i.test(amount) ? 0.5 : /^an?$/i.test(amount) ? 1 : amountOf(amount)
  return number * (/^m/i.test(unit) ? 60 : 1)
}

const THEM = String.raw`(?:they|these|those|them|it|this|that|ones?|both|all|(?:the|your|my) (?:clips?|shorts?|reels?|videos?|results?|teaser|summary))`
const ARE = String.raw`(?:(?:'re|’re|'s|’s|re|s)|\s+(?:are|is|were|was|came out|come out|turned out|run|runs|last|lasts|go|goes|went))`
const BY_THE_WAY = String.raw`(?:\s+(?:all|both|still|now|only|just|about|around|at|for|exactly|almost|nearly|already|each|always|even))*`

/** "They are all only …", "it's now …" */
export const TELLING = String.raw`\b${THEM}${ARE}${BY_THE_WAY}\s+`
