import { countNamed } from '../requests/index.ts'
import { type Facts, MAX_OUTPUTS } from './wish.ts'

const OF_EACH =
  /(\S+) (?:\p{L}+ )?(?:of|from|for|per|out of) (?:each|every)(?: (?:one )?(?:of )?(?:them|the|these|those)?(?: two)? ?(?:videos?|films?|recordings?|files?)?)?\b/iu

/** "3 from each video" are six of two, and "2 of each, so 4" are four. */
export function countOfAll(
  count: number | undefined,
  text: string,
  { videoCount }: Facts,
): number | undefined {
  const [, ofEach] = OF_EACH.exec(text) ?? []
  const isOfEach = ofEach !== undefined && countNamed(ofEach) === count
  return count && Math.min(MAX_OUTPUTS, count * (isOfEach ? Math.max(1, videoCount) : 1))
}
