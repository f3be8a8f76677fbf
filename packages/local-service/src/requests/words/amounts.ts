import { numberOf } from '../../english/grammar.ts'

const ONES = '(?:one|two|three|four|five|six|seven|eight|nine)'
const TENS = '(?:twen|thir|for|fif|six|seven|eigh|nine)ty'
/** "Forty-five" */
const AMOUNT_IN_WORDS = String.raw`(?:${TENS}(?:[ -]${ONES})?|(?:thir|four|fif|six|seven|eigh|nine)teen|ten|eleven|twelve|${ONES})`
export const WHOLE_AMOUNT = String.raw`\d+|${AMOUNT_IN_WORDS}`
const SECONDS = String.raw`s|secs?|seconds?`
const MINUTES = String.raw`m|mins?|minutes?`
/** What might be counted behind a number. */
const COUNTED = String.raw`(?!\s*(?:\p{L}+\s+)?(?:clips?|shorts?|reels?|videos?|tiktoks?|moments?|parts?|stories)\b)`

export const amountOf = (words: string): number =>
  /^\d/.test(words) ? Number(words.replace(',', '.')) : (numberOf(words) ?? 1)

const seconds = (minutes: string, rest: string | undefined): string =>
  `${amountOf(minutes) * 60 + (rest === undefined ? 0 : amountOf(rest))} seconds`

/** "No longer than" is "at most"; the words between belong to the same thought. */
const NEGATION = String.raw`\b(?:not?|never|nothing|none|nobody|neither|without|can't|cannot|don't|doesn't|won't|shouldn't|mustn't|isn't|aren't|wouldn't)`
const BETWEEN = String.raw`(?:\s+(?:be|being|is|are|to|go|going|goes|get|run|last|want|need|have|make|let|should|must|may|it|them|they|these|of|any|anything|a|an|the|one|ones|single|clips?|shorts?|reels?|videos?|much|second|too|watch(?:es)?|stays?|sits?|still|for|through|look|listen|people|viewers?|will|can|would|you|i))*`
const MORE = String.raw`more\s+than|longer\s+than|greater\s+than|bigger\s+than|over|above|beyond|past|exceed(?:ing)?`
const LESS = String.raw`less\s+than|shorter\s+than|fewer\s+than|under|below`
const negated = (comparison: string): RegExp =>
  new RegExp(String.raw`${NEGATION}${BETWEEN}\s+(?:${comparison})\b`, 'gi')
const NOT_MORE = negated(MORE)
const NOT_LESS = negated(LESS)

/** "1 min 45", "1 minute and 30 seconds" */
const COMPOUND = new RegExp(
  String.raw`\b(?!am\b)(${WHOLE_AMOUNT}|an?)\s*(?:${MINUTES})(?:(?:\s*,|\s+and)?\s*(${WHOLE_AMOUNT})\s*(?:${SECONDS})|\s*([1-5]\d))\b${COUNTED}`,
  'giu',
)
/** "A minute and a half", "one and a half minutes" */
const AND_A_HALF = new RegExp(
  String.raw`\b(${WHOLE_AMOUNT}|an?)(?:\s+(?:minutes?|mins?)\s+and\s+a\s+half|\s+and\s+a\s+half\s+(?:minutes?|mins?))\b`,
  'gi',
)
/** "Max 1:30", "1:30 each", but not "from 1:30 to 3:00" */
const BOUND_CLOCK =
  /\b(max(?:imum)?\.?|up to|at most|at least|under|below|about|around|over|each)\s+(\d{1,2}):([0-5]\d)(?![:\d])(?!\s*(?:-|–|to|until)\s*\d)/gi
const CLOCK_BOUND =
  /(?<!(?:from|to|at|until|-|–)\s*)\b(\d{1,2}):([0-5]\d)(?![:\d])(?=\s+(?:each|long|max|tops|or less|minutes?|mins?)\b)(?:\s+(?:minutes?|mins?)\b)?/gi
/** "3 shorts, 15 each" */
const BARE_EACH = /(?<=(?:\d|\p{L}{2,}),?\s+)(\d\d)\s+each\b(?!\s+(?:of|about|on|for|from)\b)/giu

/** "At least 20 seconds but at most 40" */
const BARE_LIMIT = new RegExp(
  String.raw`(?<=\b(?:${SECONDS})(?:,| and| but|, but)\s+)(at most|at least|up to|under|over|below)\s+(\d+)(?!\s*(?:\d|-|${SECONDS}|${MINUTES}|\p{L}))`,
  'giu',
)

/** Lengths and limits in the one way in which they are read. */
export const withPlainAmounts = (text: string): string =>
  text
    .replace(NOT_MORE, 'at most')
    .replace(NOT_LESS, 'at least')
    .replace(AND_A_HALF, (_, whole: string) => `${(amountOf(whole) + 0.5) * 60} seconds`)
    .replace(COMPOUND, (_, minutes: string, rest?: string, bare?: string) =>
      seconds(minutes, rest ?? bare),
    )
    .replace(
      BOUND_CLOCK,
      (_, bound: string, minutes: string, rest: string) => `${bound} ${seconds(minutes, rest)}`,
    )
    .replace(CLOCK_BOUND, (_, minutes: string, rest: string) => seconds(minutes, rest))
    .replace(BARE_EACH, '$1 seconds each')
    .replace(BARE_LIMIT, '$1 $2 seconds')
