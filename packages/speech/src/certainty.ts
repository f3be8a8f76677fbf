import type { HeardToken } from './recogniser.ts'

/** How sure the model is of what it wrote down. */
export type Certainty = { tokens: number; logProbability: number }

/**
 * The model writes another language down as English that nobody said, and is unsure of it. English
 * stays above this mean logarithm even in loud noise.
 */
const LEAST_MEAN = -0.65

export const certaintyOf = (heard: HeardToken[]): Certainty => ({
  tokens: heard.length,
  logProbability: heard.reduce((sum, { logProbability }) => sum + logProbability, 0),
})

export const sumOf = (certainties: Certainty[]): Certainty => ({
  tokens: certainties.reduce((sum, { tokens }) => sum + tokens, 0),
  logProbability: certainties.reduce((sum, { logProbability }) => sum + logProbability, 0),
})

export const isForeign = ({ tokens, logProbability }: Certainty): boolean =>
  logProbability < LEAST_MEAN * tokens
