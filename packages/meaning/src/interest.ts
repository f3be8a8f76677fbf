import { cluesIn, oddsOf, weightsOf } from './clues.ts'

/**
 * The logarithm of the odds that viewers stay for what a sentence belongs to: they do for what makes
 * them laugh or moves them, and not for a greeting or a notice.
 */
export const interestOf = (sentence: string): number =>
  oddsOf(new Map(cluesIn(sentence)), weightsOf('interest'))
