import { cluesTogether, oddsOf, weightsOf } from './clues.ts'

/** The logarithm of the odds that a story only greets, takes leave or gives notice, wherever it is told */
export const greetingOf = (story: string[]): number =>
  oddsOf(cluesTogether(story), weightsOf('greetings'))
