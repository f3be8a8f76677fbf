import type { TimelineItem } from '../items/index.ts'
import type { Tick } from '../time.ts'
import { carryStanding, isValidated } from '../validated.ts'

const latestCopies = new WeakMap<TimelineItem, TimelineItem>()

/**
 * The item at another start. A ripple moves thousands of items, so a copy of a checked item needs
 * no second check, and the same move made again, as in every step of a history, gives the same copy.
 */
export function startingAt(item: TimelineItem, startTicks: Tick): TimelineItem {
  if (item.startTicks === startTicks) return item
  if (!isValidated(item) || !Number.isSafeInteger(startTicks) || startTicks < 0) {
    return { ...item, startTicks }
  }
  const latest = latestCopies.get(item)
  if (latest?.startTicks === startTicks) return latest
  const copy = { ...item, startTicks }
  carryStanding(item, copy)
  latestCopies.set(item, copy)
  return copy
}
