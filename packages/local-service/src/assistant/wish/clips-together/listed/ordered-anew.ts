import { messageLineOf } from '../../../../requests/index.ts'
import { thereIn } from '../../clips-wanted/there/stories-known.ts'
import type { Wish } from '../../wish.ts'
import { ordersCut } from './orders-cut.ts'

const ANEW =
  /^\W*(?:(?:no+|nope|nah|sorry|wait|omg)\b\W*)+(?:i (?:mean|meant|want|need)\W+)?(?:(?:just|only)\W+)?(?:two|three|four|five|six|\d+) (?:clips|videos|vids):/iu

/**
 * "No, just two videos: …" tells all that a first plan is to make, of which some is put together: what is left of that
 * plan once nothing of it counts any more.
 */
export function planOrderedAnew(plan: Wish, message: string): Wish | undefined {
  const isFirst = plan.goal !== undefined && !plan.isDone && !thereIn(plan)
  const line = messageLineOf(message)
  if (!isFirst || !ANEW.test(line) || ordersCut(line).joined.length === 0) return undefined
  const { links, aspect, level, family, color } = plan
  return { request: '', links, aspect, level, family, color }
}
