import {
  CLOSING,
  END,
  OPENING,
  pointAt,
  SIGN,
  type Span,
  type TimedSpan,
  UNTIL,
  USUAL_MS,
} from './points.ts'
import { saidSpansIn } from './said-spans.ts'
import { isClock, type Time, timesIn } from './times.ts'

/** How the times of a line stand that is one of several like it. */
export type Columns = {
  /** Whatever stands between them, they are those of one part. */
  isPair: boolean
  /** How many there are, and which of them tell nothing new */
  count: number
  repeated: number[]
}

const stretch = (oneMs: number, otherMs: number): Span => ({
  from: pointAt(Math.min(oneMs, otherMs)),
  to: pointAt(Math.max(oneMs, otherMs)),
})
const lasting = (startMs: number, lengthMs: number): Span => stretch(startMs, startMs + lengthMs)
const untilEnd = (startMs: number): Span => ({ from: pointAt(startMs), to: END })

const LINK = new RegExp(
  String.raw`^(?:${SIGN}*(?:[-–—~→>…/|=\t]|\.\.)${SIGN}*|${SIGN}*(?:(?:in|and)${SIGN}+)?(?:${UNTIL})(?: it)?(?: (?:at|on|with))?${SIGN}+)$`,
  'iu',
)

type Rule = {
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
const PAIR: Rule = { between: /^/, spanOf: stretch }

/** What a time means, or two of them together: the first that fits counts. */
const RULES: Rule[] = [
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

/** What stands between the two times of "12:00 - 12:45", where words are nothing else */
export function linkIn(text: string): string | undefined {
  const [first, second, ...others] = timesIn(text)
  const isWhole = first?.start === 0 && second?.end === text.length && others.length === 0
  if (!isWhole || first.kind === 'length') return undefined
  return LINK.exec(text.slice(first.end, second.start))?.[0]
}

/** All parts of a film that the times of a line tell. */
export function spansIn(text: string, columns?: Columns): TimedSpan[] {
  const { isPair = false, count, repeated = [] } = columns ?? {}
  const all = timesIn(text)
  const clocks = all.filter(isClock)
  const isNew = (time: Time): boolean =>
    clocks.length !== count || !repeated.includes(clocks.indexOf(time))
  const times = all.filter(isNew)
  const spans = saidSpansIn(text)
  if (spans.length > 0) return spans
  for (let at = 0; at < times.length;) {
    const [first, second] = [times[at]!, times[at + 1]]
    const before = text.slice(spans.at(-1)?.end ?? 0, first.start)
    const fits = ({ before: opening, between, behind, isOf }: Rule): boolean => {
      const last = between ? second : first
      return (
        last !== undefined &&
        (!opening || opening.test(before)) &&
        (!between || between.test(text.slice(first.end, last.start))) &&
        (!behind || behind.test(text.slice(last.end))) &&
        (!isOf || isOf(first, second))
      )
    }
    const isOfPair = isPair && isClock(first) && isClock(second)
    const rule = isOfPair ? PAIR : RULES.find(fits)
    const last = rule?.between ? second! : first
    at += rule?.between ? 2 : 1
    if (!rule && !isClock(first)) continue
    const opening = rule?.before?.exec(before)?.[0] ?? ''
    const closing = rule?.behind?.exec(text.slice(last.end))?.[0] ?? ''
    spans.push({
      ...(rule ? rule.spanOf(first.ms, last.ms) : lasting(first.ms, 0)),
      start: first.start - opening.length,
      end: last.end + closing.length,
      ...(!rule && { isPoint: true }),
    })
  }
  return spans
}
