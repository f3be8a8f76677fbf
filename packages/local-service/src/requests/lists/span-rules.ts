import { CLOSING, END, OPENING, pointAt, SIGN, type Span, UNTIL, USUAL_MS } from './points.ts'
import { isClock, type Time } from './times.ts'

const stretch = (oneMs: number, otherMs: number): Span => ({
  from: pointAt(Math.min(oneMs, otherMs)),
  to: pointAt(Math.max(oneMs, otherMs)),
})
export const lasting = (startMs: number, lengthMs: number): Span =>
  stretch(startMs, startMs + lengthMs)
const untilEnd = (startMs: number): Span => ({ from: pointAt(startMs), to: END })

/** Between the two times of "12:00 - 12:45" */
export const LINK = new RegExp(
  String.raw`^(?:${SIGN}*(?:[-–—~→>…/|=\t]|\.\.)${SIGN}*|${SIGN}*(?:(?:in|and)${SIGN}+)?(?:${UNTIL})(?: it)?(?: (?:at|on|with))?${SIGN}+)$`,
  'iu',
)

export type Rule = {
  before?: RegExp
  /** Where it has two times */
  between?: RegExp
  behind?: RegExp
  isOf?: (first: Time, second?: Time) => boolean
  spanOf: (firstMs: number, secondMs: number) => Span
}

const clipThat = (does: string): RegExp =>
  new RegExp(
    String.raw`(?<=\b(?:clip|short|reel|tiktok|one),? (?:that |which |to )?)(?:${does})\w* at $`,
    'i',
  )
const NO_LENGTH = /^(?!.*\d ?[sm])/i

/** Of a table, two times of a line belong together in any case. */
export const PAIR: Rule = { between: /^/, spanOf: stretch }

/** What a time means, or two of them together: the first that fits counts. */
export const RULES: Rule[] = [
  {
    before: /\b(?:between|zwischen|entre|tra|fra) (?:the )?$/i,
    between: /^ (?:and|&|und|y|et|e) $/i,
    spanOf: stretch,
  },
  {
    between: LINK,
    isOf: (first, second) => first.kind === second!.kind,
    spanOf: stretch,
  },
  { between: /^ ?\(?in\)?[\s,;|/]*$/i, behind: /^ ?\(?out\b\)?/i, spanOf: stretch },
  // "A 30-second clip starting at 1:04", "1:04 for 30 seconds"
  {
    between:
      /^(?: (?:long )?(?:clip|short|reel|tiktok|video|one))?(?: (?:starts?|starting|begins?|beginning)(?: (?:from|at|after))?| (?:from|at|after)) $/i,
    // "A minute from 1:04 to 1:40 and 3:10 to 3:40"
    behind: new RegExp(String.raw`^(?!${SIGN}*(?:[-–—~→>…]|(?:${UNTIL})\b)${SIGN}*\d)`, 'iu'),
    isOf: (first, second) => first.kind === 'length' && isClock(second),
    spanOf: (lengthMs, startMs) => lasting(startMs, lengthMs),
  },
  {
    between: /^ (?:before|until|till?|up to) $/i,
    isOf: (first, second) => first.kind === 'length' && isClock(second),
    spanOf: (lengthMs, endMs) => stretch(Math.max(0, endMs - lengthMs), endMs),
  },
  {
    between: /^(?: for (?:the next |about |around )?| ?\+ ?| ?\(| lasting )$/i,
    behind: /^\)?/,
    isOf: (first, second) => isClock(first) && second!.kind === 'length',
    spanOf: lasting,
  },
  {
    before: /\b(?:the )?(?:first|opening|initial) $/i,
    spanOf: (ms) => stretch(0, ms),
  },
  {
    before: /\b(?:the )?(?:last|final|closing) $/i,
    spanOf: (ms) => ({ from: { share: 1, ms: -ms }, to: END }),
  },
  {
    before: new RegExp(
      String.raw`\b(?:before|until|till|up to|(?:end|stop|finish)(?: it)? at|${OPENING}(?: (?:to|until|till?)| ?[-–—>→]+)) ?$`,
      'i',
    ),
    isOf: isClock,
    spanOf: (ms) => stretch(0, ms),
  },
  // "Drop 0:45 from the start"
  {
    behind: new RegExp(`^ (?:from|off|of) ${OPENING}\\b`, 'i'),
    isOf: isClock,
    spanOf: (ms) => stretch(0, ms),
  },
  {
    behind: new RegExp(`^ (?:from|off|of) ${CLOSING}\\b`, 'i'),
    isOf: isClock,
    spanOf: (ms) => ({ from: { share: 1, ms: -ms }, to: END }),
  },
  // "12:00 until the joke is over": when that is, only the film tells.
  {
    behind:
      /^ (?:until|till?) (?=(?:the|he|she|they|it|we|i|you|everyone|somebody|someone)\b(?! (?:very )?(?:end|finish)\b))/i,
    isOf: isClock,
    spanOf: (ms) => lasting(ms, USUAL_MS),
  },
  // "A clip that starts at 12:00", where nobody tells how long it is to be
  {
    before: clipThat('start|begin'),
    behind: NO_LENGTH,
    isOf: isClock,
    spanOf: (ms) => lasting(ms, USUAL_MS),
  },
  {
    before: clipThat('end|stop|finish'),
    behind: NO_LENGTH,
    isOf: isClock,
    spanOf: (ms) => stretch(Math.max(0, ms - USUAL_MS), ms),
  },
  {
    before: /\b(?:after|since|past|(?:start|begin)(?: it)? at) $/i,
    isOf: isClock,
    spanOf: untilEnd,
  },
  {
    behind: new RegExp(
      String.raw`^(?: ?(?:(?:to|until|till?) |[-–—>→]+ ?)${CLOSING}\b| on(?:wards?)?\b)`,
      'i',
    ),
    isOf: isClock,
    spanOf: untilEnd,
  },
]
