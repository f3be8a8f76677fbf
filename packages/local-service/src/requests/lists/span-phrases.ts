/*
 * Words a part for a plan in the first form that fits: its quotes, its length from either end, the
 * words given with it, or clock times.
 */
import { durationTold } from '../words/asked-length.ts'
import { isOfWords, type Point, type Span } from './points.ts'
import { clockOf, MINUTE } from './times.ts'

const lastingOf = (ms: number): string => (ms === MINUTE ? 'minute' : durationTold(ms))

const edgeTold = ({ share, ms, said }: Point): string =>
  said ? `"${said}"` : share === 1 ? 'the end' : ms === 0 ? 'the start' : clockOf(ms)

/** As a plan tells it, and reads it again: "5:00 to 8:00", "the last 5 minutes". */
export function phraseOf(said: string, { from, to }: Span): string {
  if (from.isBeside) return `everything after "${from.said}"`
  if (to.isBeside) return `everything before "${to.said}"`
  if (isOfWords({ from, to })) return `${edgeTold(from)} to ${edgeTold(to)}`
  if (from.share === 1) return `the last ${lastingOf(-from.ms)}`
  // Unless said shows a clock, 90 seconds from the start become a length; 150 are neither whole
  // minutes nor under two, and get clock times.
  const isRound = !/\d:\d\d/.test(said) && (to.ms % MINUTE === 0 || to.ms < 2 * MINUTE)
  if (from.share === 0 && from.ms === 0 && to.share === 0 && isRound) {
    return `the first ${lastingOf(to.ms)}`
  }
  // A share is not turned into a time; the words are kept: "Second half" becomes "the second
  // half".
  if (from.share > 0 || (to.share > 0 && to.share < 1))
    return said.toLowerCase().replace(/^(?=first|second|last|final|middle)/, 'the ')
  return `${clockOf(from.ms)} to ${to.share === 1 ? 'the end' : clockOf(to.ms)}`
}
