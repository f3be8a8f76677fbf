import { messageLineOf } from '../../../../requests/index.ts'
import { thereIn } from '../../clips-wanted/there/stories-known.ts'
import type { Wish } from '../../wish.ts'
import { compilationIn } from '../compilations.ts'
import { ordersCut } from './orders-cut.ts'

const ANEW =
  /^\W*(?:(?:no+|nope|nah|sorry|wait|omg)\b\W*)+(?:i (?:mean|meant|want|need)\W+)?(?:(?:(?:just|only)\W+)?(?:two|three|four|five|six|\d+) (?:clips|videos|vids):|(?:just|only) (?:an?|one|1) (?:\p{L}+ ){0,2}?(?:clip|video|vid)\b)/iu

/** "The goat and the loaf stay! Three videos: …" */
const ALL_LISTED =
  /(?<=[.!?]\s+|\b(?:simpler|easier)\W+)(?:(?:so|just|only|i want|i need)\W+)*(?:two|three|four|five|six|\d+) (?:clips|videos|vids)(?:,? (?:please|pls))?[:.]|(?<=^\W*)(?:just|only) (?:two|three|four|five|six|\d+) (?:clips|videos|vids)(?:,? (?:please|pls))?[:,]/iu

const putsTogether = (line: string): boolean =>
  ordersCut(line).joined.length > 0 || compilationIn(line) !== undefined

/**
 * "No, just two videos: …" tells all that a plan is to make, of which some is put together: what is left of the open one
 * once nothing of it counts any more.
 */
export function orderedAnew(plan: Wish, message: string): { plan: Wish; message: string } {
  const line = messageLineOf(message)
  const start = ANEW.test(line) ? 0 : line.search(ALL_LISTED)
  const isOpen = plan.goal !== undefined && !plan.isDone
  if (!isOpen || start < 0 || !putsTogether(line)) return { plan, message }
  const there = thereIn(plan)
  const { links, aspect, level, family, color } = plan
  return {
    plan: there
      ? { ...there, latest: undefined, options: undefined }
      : { request: '', links, aspect, level, family, color },
    message: start > 0 ? line.slice(start).replace(/^([^.:]*)\./, '$1:') : message,
  }
}
