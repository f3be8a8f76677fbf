import { amountOf, WHOLE_AMOUNT } from './amounts.ts'

/** How long a clip may be, and how long it had best be. */
export type ClipLength = { leastMs: number; bestMs: number; mostMs: number }

/** With the words in which a plan tells it: "up to 60 seconds". */
export type AskedLength = ClipLength & { phrase: string }

export const LONGEST_CLIP_MS = 180_000
/** "Cut this down to ten minutes" */
const LONGEST_SUMMARY_MS = 1_800_000
const SHORTEST_CLIP_MS = 3_000

const AMOUNT = String.raw`\d+[.,]\d+|half an?|an?|${WHOLE_AMOUNT}`
const UNIT = String.raw`s|secs?|seconds?|mins?|minutes?`
const ROUGHLY = String.raw`(?:(?<roughly>about|around|roughly|exactly|approx\.?)\s+)?`
const AT_MOST = String.raw`under|below|less than|at (?:the )?(?:very )?most|up to|within|max(?:imum)?[.:]?(?: of)?|shorter than`
const AT_LEAST = String.raw`at (?:the )?(?:very )?least|over|more than|longer than|min(?:imum)?[.:]?(?: of)?`
const LENGTH = new RegExp(
  String.raw`\b(?:(?:(?<most>${AT_MOST})|(?<least>${AT_LEAST}))\s+)?${ROUGHLY}` +
    String.raw`(?:(?<from>${WHOLE_AMOUNT})(?:\s*(?<fromUnit>${UNIT}))?\s*(?:-|–|to|and|or)\s*)?(?<amount>${AMOUNT})[\s-]*(?<unit>${UNIT})\b` +
    String.raw`(?:,?\s+(?:each\s+)?(?:(?<mostAfter>max(?:imum)?|or (?:less|under|shorter|fewer)|tops|at (?:the )?(?:very )?most)(?!\s+(?:${AMOUNT})\b)|(?<leastAfter>min(?:imum)?|or (?:more|longer)|at (?:the )?least))\b(?!\s+(?:${AMOUNT})\b))?` +
    String.raw`(?!\s+(?:long\s+)?(?:video|film|movie|podcast|recording|interview|talk|stream|episode))`,
  'gi',
)
/** "The first two minutes" are a place, and "the 90s" a decade. */
const PLACE_BEFORE = /\b(?:first|last|minute|after|at)\s+$/i
/** "30 seconds is too long" */
const TOO_LONG = /^\s+(?:is|are|was|were|seems?|feels?)(?: (?:way|far|a bit))? too\b/i
const DECADE = /\b(?:the|no|of) \d0s$/i
/** "It is 10 minutes" tells how long a video is, and "to 10 minutes" how long it is to be. */
const WANTED_BEFORE = /\b(?:to|into|in|of|an?|about|(?:make|get|keep) (?:it|this|that))\s+$/i

/** "A tight five minute version" */
const WANTED_AFTER = /^\s+(?:version|cut|edit|recap|or so)\b/i

function millisecondsOf(amount: string, unit: string): number {
  const number = /^half/i.test(amount) ? 0.5 : amountOf(amount)
  return number * (/^m/i.test(unit) ? 60_000 : 1_000)
}

const lengthMsOf = ({ groups }: RegExpMatchArray): number =>
  millisecondsOf(groups!.amount!, groups!.unit!)

type Bound = 'most' | 'least' | undefined

const boundOf = ({ groups }: RegExpMatchArray): Bound => {
  const { most, mostAfter, least, leastAfter } = groups!
  if (most ?? mostAfter) return 'most'
  return (least ?? leastAfter) ? 'least' : undefined
}

const toldLengthOf = (lengthMs: number): string =>
  lengthMs > 60_000 && lengthMs % 60_000 === 0
    ? `${lengthMs / 60_000} minutes`
    : `${lengthMs / 1_000} seconds`

const betweenOf = (fromMs: number, toMs: number): AskedLength => ({
  phrase: `${fromMs / 1_000} to ${toMs / 1_000} seconds`,
  leastMs: fromMs,
  bestMs: (fromMs + toMs) / 2,
  mostMs: toMs,
})

function lengthOf(match: RegExpMatchArray): AskedLength {
  const { from, fromUnit, unit } = match.groups!
  const lengthMs = lengthMsOf(match)
  const fromMs = from === undefined ? 0 : millisecondsOf(from, fromUnit ?? unit!)
  if (fromMs > 0 && fromMs < lengthMs) return betweenOf(fromMs, lengthMs)
  const bound = boundOf(match)
  const seconds = toldLengthOf(lengthMs)
  if (bound === 'most') {
    const phrase = `up to ${seconds}`
    return { phrase, leastMs: lengthMs / 4, bestMs: lengthMs * 0.7, mostMs: lengthMs }
  }
  if (bound === 'least') {
    const mostMs = Math.min(lengthMs * 2, Math.max(lengthMs * 1.5, LONGEST_CLIP_MS))
    return { phrase: `at least ${seconds}`, leastMs: lengthMs, bestMs: lengthMs * 1.2, mostMs }
  }
  const range = { leastMs: lengthMs * 0.75, bestMs: lengthMs, mostMs: lengthMs * 1.15 }
  return { phrase: `about ${seconds}`, ...range }
}

/** "A 3 minute video" is what somebody has, and "into a 1 minute video" what they want. */
const WANTED_VIDEO =
  /(\binto (?:an? |one )?\S+?[\s-]\w+) (?:video|film)\b|(?<=[\s-](?:seconds?|minutes?)) video(?= (?:summary|recap|version)\b)/gi

const lengthsIn = (request: string): RegExpExecArray[] =>
  [
    ...request.replace(WANTED_VIDEO, (_, lead?: string) => `${lead ?? ''},`).matchAll(LENGTH),
  ].filter(
    (match) =>
      !PLACE_BEFORE.test(request.slice(0, match.index)) &&
      !TOO_LONG.test(request.slice(match.index + match[0].length)) &&
      !DECADE.test(request.slice(0, match.index + match[0].length)) &&
      lengthMsOf(match) >= SHORTEST_CLIP_MS,
  )

const isWantedIn = (request: string, match: RegExpExecArray): boolean =>
  Boolean(match.groups!.most ?? match.groups!.least ?? match.groups!.roughly) ||
  WANTED_BEFORE.test(request.slice(0, match.index)) ||
  WANTED_AFTER.test(request.slice(match.index + match[0].length))

/** "Get it under a minute" wants that, and "it is a minute long" tells it. */
export const wantsLength = (request: string): boolean =>
  lengthsIn(request).some((match) => isWantedIn(request, match))

const CORRECTION = /\b(?:no|rather|actually|sorry|wait|instead|better|mean|meant|make)\b/i

/** "One of 15 seconds and one of 45", "at least 20 seconds, but at most 40" */
function rangeOf(matches: RegExpMatchArray[]): AskedLength {
  const lengthsBut = (bound: Bound): number[] =>
    matches.filter((match) => boundOf(match) !== bound).map(lengthMsOf)
  const leastMs = Math.min(...lengthsBut('most'))
  const mostMs = Math.max(...lengthsBut('least'))
  return leastMs < mostMs ? betweenOf(leastMs, mostMs) : lengthOf(matches.at(-1)!)
}

/** "It's about 7 minutes" */
const LASTING =
  /\b(?:it's|it is|this is|(?:talk|video|interview) is|lasts|runs(?: for)?|(?:won't|doesn't|don't|never|can't|won’t) (?:watch|sit through|last))\s+$/i
/** "It is 20 minutes long" */
const TOLD_BEFORE = /\b(?:is|was|are|it's|lasts|runs|than|from|after|of)\s+$/i

/** The lengths that a request names for its clips, or for one summary of all. */
export function askedLengthOf(
  request: string,
  isSummary: boolean,
  isSurely = false,
  isMeant: (length: string) => boolean = () => true,
): AskedLength | undefined {
  const isWanted = (match: RegExpExecArray): boolean =>
    isWantedIn(request, match) || (isSurely && !TOLD_BEFORE.test(request.slice(0, match.index)))
  const found = lengthsIn(request).filter((match) => {
    if (!isMeant(match[0]) || LASTING.test(request.slice(0, match.index))) return false
    const lengthMs = lengthMsOf(match)
    const isLong = lengthMs > LONGEST_CLIP_MS
    return !isLong || (isSummary && isWanted(match) && lengthMs <= LONGEST_SUMMARY_MS)
  })
  const [before, last] = found.slice(-2)
  if (!before || !last) return before && lengthOf(before)
  const between = request.slice(before.index + before[0].length, last.index)
  return CORRECTION.test(between) ? lengthOf(last) : rangeOf(found)
}

/** "At most 5 clips" are 5. */
const BEYOND_COUNT = /\b(less|fewer|more) than (\d+)\b/gi
const LIMIT_OF_COUNT = new RegExp(
  String.raw`\b(?:at most|at least|up to|max(?:imum)?[.:]?(?: of)?|min(?:imum)?[.:]?(?: of)?)\s+(?=(?:${WHOLE_AMOUNT})\b)`,
  'gi',
)

/** Its other numbers count something else. */
export const withoutLengths = (request: string): string =>
  lengthsIn(request)
    // "A 15 second clip" is a clip, and "3 clips, 20 seconds, about bread" keeps its parts apart.
    .reduce(
      (text, [phrase]) =>
        text.replace(
          new RegExp(
            String.raw`(\b(?:an?|the|one|single|my)\s+)?(?:\bbetween\s+)?${RegExp.escape(phrase)}`,
            'i',
          ),
          (_, lead?: string) => lead ?? ', ',
        ),
      request,
    )
    .replace(LIMIT_OF_COUNT, '')
    .replace(BEYOND_COUNT, (_, bound: string, count: string) =>
      String(Number(count) + (/more/i.test(bound) ? 1 : -1)),
    )
