import type { TimelineItem } from '../items/index.ts'
import type { Tick } from '../time.ts'
import { itemDurationTicks } from './item-duration.ts'

export type ItemSpan = {
  item: TimelineItem
  /** On the timeline, whatever groups the item stands in. */
  startTicks: Tick
  /** The item is hidden itself, or stands in a hidden group. */
  hidden: boolean
  /** The part of the item that its enclosing groups show. */
  fromTicks: Tick
  toTicks: Tick
  /** The span of the enclosing group; unbounded on a row. */
  scopeFromTicks: Tick
  scopeToTicks: Tick
}

/** Every item depth first, a group before its children. */
export function* walkItems(
  items: readonly TimelineItem[],
  offsetTicks: Tick = 0,
  isInsideHidden = false,
  scopeFromTicks: Tick = 0,
  scopeToTicks: Tick = Infinity,
): Generator<ItemSpan> {
  for (const item of items) {
    const startTicks = offsetTicks + item.startTicks
    const hidden = isInsideHidden || isHidden(item)
    const fromTicks = Math.max(scopeFromTicks, startTicks)
    const toTicks = Math.min(scopeToTicks, startTicks + itemDurationTicks(item))
    yield { item, startTicks, hidden, fromTicks, toTicks, scopeFromTicks, scopeToTicks }
    if (item.kind === 'group') {
      const childOffset = startTicks - item.contentInTicks
      yield* walkItems(item.children, childOffset, hidden, fromTicks, toTicks)
    }
  }
}

export function isHidden(item: TimelineItem): boolean {
  return item.kind !== 'audio' && item.kind !== 'effect' && item.hidden === true
}
