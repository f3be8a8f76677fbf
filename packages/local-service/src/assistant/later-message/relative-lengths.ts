import type { PlanFigures } from './plan-figures.ts'
import { lengthAs, secondsIn, TELLING } from './words.ts'

const MORE = String.raw`longer|more|extra`
const LESS = String.raw`shorter|less|off`
const BY = new RegExp(
  String.raw`\b(?:(?:add|give (?:it|them|each|us|me)|plus|another)\s+(?:about\s+|another\s+)?${lengthAs('added')}(?:\s+(?:${MORE}))?|(?:shave|take|knock|cut|trim)\s+(?:off\s+)?${lengthAs('cut')}(?:\s+off)?|${lengthAs('changed')}\s+(?<way>${MORE}|${LESS})\b|(?<way2>more) ${lengthAs('further')})`,
  'i',
)
const TIMES: [RegExp, number][] = [
  [/\bhalf (?:as long|the length|that length|that)\b/i, 0.5],
  [
    /\b(?:twice (?:as long|the length|that length|that)|double (?:the|that) length|double it)\b/i,
    2,
  ],
]
const SHARE = /\b(?<share>\d{1,2}) ?(?:%|per ?cent) (?<way>longer|shorter)\b/i
const SHORTEST_SECONDS = 5

const told = (seconds: number): string =>
  `about ${Math.max(SHORTEST_SECONDS, Math.round(seconds))} seconds`

/** "10 seconds longer", "half as long" */
export function withRelativeLengths(line: string, { lengthMs }: PlanFigures): string {
  const seconds = lengthMs / 1_000
  for (const [words, times] of TIMES) {
    if (words.test(line)) return line.replace(words, told(seconds * times))
  }
  const share = SHARE.exec(line)
  if (share) {
    const change = Number(share.groups!.share) / 100
    const sign = share.groups!.way === 'longer' ? 1 : -1
    return line.replace(SHARE, told(seconds * (1 + sign * change)))
  }
  const by = BY.exec(line)
  if (!by) return line
  const { added, addedUnit, cut, cutUnit, changed, changedUnit, way, further, furtherUnit } =
    by.groups!
  const amount = secondsIn(
    (added ?? cut ?? changed ?? further)!,
    (addedUnit ?? cutUnit ?? changedUnit ?? furtherUnit)!,
  )
  const isLess = cut !== undefined || new RegExp(LESS, 'i').test(way ?? '')
  return line.replace(BY, told(seconds + (isLess ? -amount : amount)))
}

const OVER = new RegExp(
  String.raw`(?:\bwhy (?:are|is) (?:they|these|those|it|this)\s+(?:all )?|${TELLING})(?<bound>longer than|over|more than|above|shorter than|under|less than|below) (?=(?:half an?|an?|\d+|\w+) ?(?:s|secs?|seconds?|m|mins?|minutes?)\b)`,
  'i',
)

const A_BIT = new RegExp(
  String.raw`(?<told>${TELLING})a (?:little|bit|little bit|tad|touch) (?<way>long|short)\b`,
  'i',
)

/** Who finds a clip "a bit long" finds it too long. */
export const withPlainComplaints = (line: string): string =>
  line.replace(A_BIT, '$<told>too $<way>')

/** Who minds that "these are longer than a minute" wants at most that. */
export const withOppositeLimits = (line: string): string =>
  line.replace(OVER, (...found) => {
    const { bound } = found.at(-1) as { bound: string }
    return /^(?:longer|over|more|above)/i.test(bound) ? 'make them at most ' : 'make them at least '
  })
