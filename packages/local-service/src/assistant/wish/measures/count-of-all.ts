import { countNamed } from '../../../requests/index.ts'
import { resultsFor } from '../../../runs/price/price.ts'
import type { Facts } from '../facts.ts'
import { MAX_OUTPUTS } from '../wish.ts'

/** "From each", but not "for each experiment" */
const EACH =
  /(?:of|from|for|per|out of) (?:each|every)(?! (?!one|of|the|video|film|recording|file|please|pls)\p{L})(?: (?:one )?(?:of )?(?:them|the|these|those)?(?: two)? ?(?:videos?|films?|recordings?|files?)?)?\b/u
/** "2 of each", "3 clips of 20 seconds from each video" */
const OF_EACH = new RegExp(
  String.raw`(\S+) (?:(?:clips?|shorts?|reels?) [^.!?]*|(?!seconds?|minutes?)\p{L}+ )?${EACH.source}`,
  'iu',
)

/** "3 from each video" are six of two, and "2 of each, so 4" are four. */
export function countOfAll(
  count: number | undefined,
  text: string,
  { videoCount }: Facts,
): number | undefined {
  const ofEach = countNamed(OF_EACH.exec(text)?.[1] ?? '')
  const counted = count ?? ofEach
  const isOfEach = counted !== undefined && ofEach === counted
  return counted && Math.min(MAX_OUTPUTS, counted * (isOfEach ? Math.max(1, videoCount) : 1))
}

/** Nobody who has 500 credits means fifty clips. */
const MOST_PAID = 10

/** "Clips for 40 credits" are four. */
export function countFor(credits: number | undefined, level?: string): number | undefined {
  const count = credits && resultsFor(credits, level)
  return count && count <= MOST_PAID ? count : undefined
}
