import type { TimelineItem } from '../../items/index.ts'
import type { Tick } from '../../time.ts'
import { copyInPlace } from '../../validated.ts'

/** The item at another start; it needs no second check when it passed one before. */
export function startingAt(item: TimelineItem, startTicks: Tick): TimelineItem {
  if (item.startTicks === startTicks) return item
  const isValidStart = Number.isSafeInteger(startTicks) && startTicks >= 0
  return isValidStart ? copyInPlace(item, startTicks) : { ...item, startTicks }
}
