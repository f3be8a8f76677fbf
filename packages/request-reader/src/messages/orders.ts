import { tokensIn } from '../tokens.ts'
import { likelihoodsOf } from './likelihoods.ts'
import type { Present } from './present.ts'

const LIKELY = 0.5
/** Nobody orders so much at once, and reading takes longer with every word. */
const MOST_WORDS = 200

/** The orders of a message: "the first one square, and another about the garden" are two. */
export function ordersIn(text: string, present: Present): string[] {
  const tokens = tokensIn(text)
  const words = tokens.map((token) => token.text)
  const found = words.length > MOST_WORDS ? undefined : likelihoodsOf(words, present)
  const starts = tokens.flatMap(({ start }, at) =>
    at > 0 && found && found.openings[at]! >= LIKELY ? start : [],
  )
  return [0, ...starts].map((start, at) => text.slice(start, starts[at]))
}
