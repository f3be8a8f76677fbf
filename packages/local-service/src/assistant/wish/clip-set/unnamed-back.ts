import { isDeepStrictEqual } from 'node:util'

import { newestOf } from '../clips-spoken-of/present.ts'
import type { Story } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import type { Latest, Wish } from '../wish.ts'
import { arranged, ofUnknown } from './arranged.ts'
import { earlierIn } from './clips-gone.ts'

/** "Undo that", "put them back how they were" */
const OF_ALL = /\b(?:undo|ones|clips|them|they|those|these)\b/i

/** Whether a single clip of several that have changed was chosen, of which nobody has spoken: it may be any. */
function isOfAny(there: Wish, made: string[], stories: Story[]): boolean {
  const set = there.results!.projectIds
  const changed = [...new Set(made).symmetricDifference(new Set(set))]
  const isOf = ({ clips, former }: Story): boolean =>
    [...clips, ...former].some(({ projectId }) => changed.includes(projectId))
  const spokenOf = (there.spokenOf ?? newestOf(there)).map((at) => set[at]!)
  const isKnown =
    changed.some((id) => spokenOf.includes(id)) ||
    there.sets?.some((each) => isDeepStrictEqual(each, made))
  const others = stories.filter((each) => each.former.length > 0 && !isOf(each))
  return !isKnown && others.length > 0 && stories.filter(isOf).length === 1
}

/**
 * What a message brings back that names no clip: all that the last change has taken away, or one that was spoken of. Where
 * it means one, and that may be any, it is asked which.
 */
export function unnamedBack(
  there: Wish,
  next: Wish & { made: string[]; latest: Latest },
  stories: Story[],
  facts: Facts,
): Wish {
  const { made, latest } = next
  if (!isOfAny(there, made, stories)) return next
  const set = there.results!.projectIds
  const last = there.sets?.findLast((each) => each.some((id) => !set.includes(id)))
  return last && OF_ALL.test(latest.said.text)
    ? { ...arranged(there, last, facts), latest }
    : { ...ofUnknown(there, latest, facts.resultsOf(earlierIn(there))), order: latest.said }
}
