import type { TimelineItem } from '../items/index.ts'
import type { Tick } from '../time.ts'

export function itemDurationTicks(item: TimelineItem): Tick {
  if (item.kind !== 'group' || item.durationTicks !== undefined) return item.durationTicks!
  return Math.max(0, childrenEndTicks(item.children) - item.contentInTicks)
}

/** Where the last child of a group ends, in the group's content time. */
export function childrenEndTicks(children: readonly TimelineItem[]): Tick {
  return children.reduce(
    (end, child) => Math.max(end, child.startTicks + itemDurationTicks(child)),
    0,
  )
}
