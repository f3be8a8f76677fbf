import { resultsNamed } from '../../requests/index.ts'
import { type Latest, MAX_OUTPUTS, type Wish } from '../wish.ts'

const ANY_PLACE = Array.from({ length: MAX_OUTPUTS }, () => '')
const SEVERAL = /\b(?:them|they|these|those|all of|both)\b/i

/**
 * Whether a message is about clips that were there before the latest ones, or before a plan that
 * nobody has started: "1 and 3 are bad" can't mean a single clip.
 */
export function speaksOfBefore({ isDone, count = 1, results, before }: Wish, { said }: Latest) {
  const present = isDone ? (results?.titles.length ?? count) : count
  const earlier = before?.results?.titles.length ?? 0
  if (earlier <= present) return false
  const places = said.passages
    .filter(({ mark }) => mark === 'results' || mark === 'kept')
    .flatMap(({ text }) =>
      /\b(?:last|rest|others?|all)\b/i.test(text) ? [] : resultsNamed(text, ANY_PLACE),
    )
  const isBeyond = places.some((at) => at >= present)
  const isOfSeveral = present === 1 && SEVERAL.test(said.text)
  return isBeyond || isOfSeveral || (!isDone && said.acts.includes('others'))
}
