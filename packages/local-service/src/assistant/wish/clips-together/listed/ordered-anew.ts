import { messageLineOf } from '../../../../requests/index.ts'
import { thereIn } from '../../clips-wanted/there/stories-known.ts'
import type { Wish } from '../../wish.ts'
import { ordersCut } from './orders-cut.ts'

const ANEW =
  /^\W*(?:(?:no+|nope|nah|sorry|wait|omg)\b\W*)+(?:i (?:mean|meant|want|need)\W+)?(?:(?:(?:just|only)\W+)?(?:two|three|four|five|six|\d+) (?:clips|videos|vids):|(?:just|only) (?:an?|one|1) (?:\p{L}+ ){0,2}?(?:clip|video|vid)\b)/iu

/**
 * "No, just two videos: …" tells all that a plan is to make, of which some is put together: what is left of the open one
 * once nothing of it counts any more.
 */
export function planOrderedAnew(plan: Wish, message: string): Wish | undefined {
  const line = messageLineOf(message)
  if (!plan.goal || plan.isDone || !ANEW.test(line) || ordersCut(line).joined.length === 0)
    return undefined
  const there = thereIn(plan)
  if (there) return { ...there, latest: undefined, options: undefined }
  const { links, aspect, level, family, color } = plan
  return { request: '', links, aspect, level, family, color }
}
