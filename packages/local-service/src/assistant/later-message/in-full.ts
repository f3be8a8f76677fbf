import type { Wish } from '../wish.ts'
import { withUnits } from './bare-numbers.ts'
import { planFiguresOf } from './plan-figures.ts'
import { withRelativeCounts } from './relative-counts.ts'
import { withOppositeLimits, withPlainComplaints, withRelativeLengths } from './relative-lengths.ts'
import { withoutToldFigures } from './told-figures.ts'

/**
 * A later message with what it leaves out, in words, before anybody reads it: alone, "make it 45"
 * would count clips. The request keeps these words, for it is read again without its plan.
 *
 * 1. "they're longer than a minute!"     becomes "make them at most a minute"
 * 2. "10 seconds longer"                 becomes "about 40 seconds"
 *    "twice as many"                     becomes "6 clips"
 * 3. "they're 20 seconds, I need 40"     becomes "I need 40"
 * 4. "I need 40"                         becomes "I need 40 seconds"
 */
export function inFull(line: string, wish: Wish): string {
  if (!wish.goal || wish.goal === 'EDIT') return line
  const figures = planFiguresOf(wish)
  const complaint = withPlainComplaints(withOppositeLimits(line))
  const changed = withRelativeLengths(withRelativeCounts(complaint, figures), figures)
  return withUnits(withoutToldFigures(changed), figures)
}
