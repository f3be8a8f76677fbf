import { AMOUNT_IN_WORDS, amountOf } from '../../requests/index.ts'
import type { PlanFigures } from './plan-figures.ts'

/** "45", but not "3 dogs", "9:16" or "number 2" */
const NUMBER = String.raw`(?:\d{1,3}(?!\d)|(?!one\b)${AMOUNT_IN_WORDS})`
const NAMING = String.raw`(?:number|no|nr|clips?|part|video|at|minute|in|got|had|have|of|and|is|was)`
const AFTER = String.raw`please|pls|each|or so|max|maximum|tops|now|instead|is|are|was|will|would|should|not|to|but|for|then|at most|at least|if|because|rather|better|thanks?|again|today|this time|maybe|perhaps|as`
const BARE = new RegExp(
  String.raw`(?<![\d:.,#$€£+-]|\b${NAMING} )\b(?<number>${NUMBER})\b(?![:.,]\d|[%-]|\s*(?:and|&)\s*\d)(?=\s*(?:$|[.,!?;)]|(?:${AFTER})\b))`,
  'gi',
)
/** "40 is enough", "30 would be better" */
const PREFERRED = new RegExp(
  String.raw`(?<![\d:.,#$€£+-]|\b(?:number|no|nr|clip) )\b(?<number>${NUMBER})(?: (?<unit>seconds?|minutes?|clips?))? (?:is|are|would be|will be|would|will|'d be) (?:(?:just|totally|quite|also|much) )*(?:fine|enough|plenty|better|best|perfect|great|ok|okay|good|nice|do|ideal)(?: too| for me| for us)?\b`,
  'gi',
)
/** "My limit is 45", "the maximum of 60" */
const LIMIT = new RegExp(
  String.raw`\b(?:(?:my|our|the|their|your) )?(?:limit|cap|max(?:imum)?|slot)(?: for \w+)? (?:is|of)(?: about)? (?=${NUMBER})`,
  'gi',
)
/** "Between 20 and 30", "20 to 30" */
const RANGE = new RegExp(
  String.raw`(?<![\d:.,#$€£+-])\b(?<from>${NUMBER})(?<joint> and | to | ?[-–] ?)(?<to>${NUMBER})(?=\s*(?:$|[.,!?;)]|(?:${AFTER})\b))`,
  'gi',
)
/** "The best 4", "the 4 strongest" */
const CHOSEN = new RegExp(
  String.raw`\b(?:the )?(?:(?:best|strongest|top|first) (?<before>${NUMBER})|(?<after>${NUMBER}) (?:best|strongest)(?: ones)?)\b(?!\s+(?:clips?|shorts?|reels?|seconds?|minutes?|secs?|mins?)\b)`,
  'gi',
)

/** "Under 30" is hardly said of a number of clips. */
const OF_LENGTH =
  /\b(?:under|below|within|up to|around|about|down to|(?:limit|max(?:imum)?)(?: is| of)?)\s+$/i

/** How much nearer a number has to be to one figure than to the other, as a ratio. */
const CLEARLY_NEARER = Math.log(2)
const FEWEST_SECONDS_OF_MINUTES = 60
/** "Make it 3" behind a summary of four minutes */
const MOST_MINUTES = 15

const apart = (one: number, other: number): number => Math.abs(Math.log(one / other))

type Meaning = 'seconds' | 'minutes' | 'clips'

/** The figure of the plan that a number belongs to; none where it is near to both. */
export function meaningOf(
  number: number,
  { count, lengthMs, isOne }: PlanFigures,
  before = '',
): Meaning | undefined {
  const seconds = lengthMs / 1_000
  if (isOne) {
    const isOfMinutes = seconds >= FEWEST_SECONDS_OF_MINUTES && number <= MOST_MINUTES
    return isOfMinutes ? 'minutes' : 'seconds'
  }
  const difference = apart(number, seconds) - apart(number, count)
  if (Math.abs(difference) >= CLEARLY_NEARER) return difference < 0 ? 'seconds' : 'clips'
  return OF_LENGTH.test(before) ? 'seconds' : undefined
}

/** "Make it 45" is 45 seconds behind a clip of 30, and "make it 2" two clips. */
export function withUnits(line: string, figures: PlanFigures): string {
  const chosen = figures.isOne
    ? line
    : line.replace(CHOSEN, (...found) => {
        const { before, after } = found.at(-1) as Record<string, string>
        return `the best ${amountOf((before ?? after)!)} clips`
      })
  const ranged = chosen.replace(RANGE, (said: string, ...found) => {
    const { from, joint, to } = found.at(-1) as Record<string, string>
    const at = found.findLast((each) => typeof each === 'number') as number
    if (/and/.test(joint!) && !/\bbetween $/i.test(chosen.slice(0, at))) return said
    const meaning = meaningOf((amountOf(from!) + amountOf(to!)) / 2, figures)
    return meaning && meaning !== 'clips' ? `${said} ${meaning}` : said
  })
  const preferred = ranged.replace(PREFERRED, (...found) => {
    const { number, unit = '' } = found.at(-1) as Record<string, string>
    return `make it ${number} ${unit}`.trimEnd()
  })
  const limited = preferred.replace(LIMIT, 'at most ')
  return limited.replace(BARE, (said: string, ...found) => {
    const at = found.findLast((each) => typeof each === 'number') as number
    const meaning = meaningOf(amountOf(said), figures, limited.slice(0, at))
    return meaning ? `${amountOf(said)} ${meaning}` : said
  })
}
