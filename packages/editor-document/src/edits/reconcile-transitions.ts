import { transitionHandleLimits } from '../composition/index.ts'
import type { Transition } from '../effects/index.ts'
import { itemDurationTicks } from '../evaluation/index.ts'
import { isVisualClip, type TimelineItem } from '../items/index.ts'
import type { Tick } from '../time.ts'
import type { DroppedTransition } from './project-edit.ts'

/** The next item on a row and the gap before it. */
export type Meeting = { next: TimelineItem; gapTicks: Tick }

export function meetingAfter(items: readonly TimelineItem[], index: number): Meeting | undefined {
  const item = items[index]
  const next = items[index + 1]
  if (!item || !next) return undefined
  return { next, gapTicks: next.startTicks - item.startTicks - itemDurationTicks(item) }
}

export function isSameMeeting(one: Meeting, other: Meeting): boolean {
  return one.next.id === other.next.id && one.gapTicks === other.gapTicks
}

/** The transition with handles that its clips have room for, if any room is left. */
function fitTransition(
  transition: Transition,
  limits: NonNullable<ReturnType<typeof transitionHandleLimits>>,
): Transition | undefined {
  const beforeTicks = Math.min(transition.beforeTicks, limits.maxBeforeTicks)
  const afterTicks = Math.min(transition.afterTicks, limits.maxAfterTicks(beforeTicks))
  if (beforeTicks < 0 || afterTicks < 0 || beforeTicks + afterTicks <= 0) return undefined
  const isSame = beforeTicks === transition.beforeTicks && afterTicks === transition.afterTicks
  return isSame ? transition : { ...transition, beforeTicks, afterTicks }
}

/**
 * The transition as it fits out of one clip of a row, leaving the next clip the room for its own
 * transition.
 */
export function fitTransitionAt(
  items: readonly TimelineItem[],
  index: number,
  transition: Transition,
): Transition | undefined {
  const next = items[index + 1]
  const limits = transitionHandleLimits(items[index]!, next, items[index - 1])
  if (!limits || !next) return undefined
  const taken = isVisualClip(next) ? (next.transitionOut?.beforeTicks ?? 0) : 0
  const freeTicks = itemDurationTicks(next) + limits.gapTicks - taken
  const afterTicks = Math.min(transition.afterTicks, freeTicks)
  return fitTransition({ ...transition, afterTicks }, limits)
}

/**
 * Tests every transition of a row after a change. One stays only while its clip meets the same next
 * clip across the same gap as in the earlier items, and is shortened to the room left.
 */
export function reconcileTransitions(
  items: readonly TimelineItem[],
  dropped: DroppedTransition[],
  earlierItems?: readonly TimelineItem[],
): TimelineItem[] {
  let earlierIndexes: Map<string, number> | undefined
  const earlierMeetingOf = (id: string) => {
    if (!earlierItems) return undefined
    earlierIndexes ??= new Map(earlierItems.map((earlier, index) => [earlier.id, index]))
    return meetingAfter(earlierItems, earlierIndexes.get(id) ?? -1)
  }

  const reconciled: TimelineItem[] = []
  for (const [index, item] of items.entries()) {
    if (!isVisualClip(item) || !item.transitionOut) {
      reconciled.push(item)
      continue
    }
    const transition = item.transitionOut
    // Its neighbour before may just have been shortened, which leaves this one more room.
    const limits = transitionHandleLimits(item, items[index + 1], reconciled[index - 1])
    const earlier = earlierMeetingOf(item.id)
    const isKept = limits && (!earlier || isSameMeeting(earlier, meetingAfter(items, index)!))
    const fitted = isKept ? fitTransition(transition, limits) : undefined
    if (fitted) {
      reconciled.push(fitted === transition ? item : { ...item, transitionOut: fitted })
    } else {
      dropped.push({ clipId: item.id, transition, reason: isKept ? 'no-room' : 'separated' })
      reconciled.push(withoutTransition(item))
    }
  }
  return reconciled
}

export function withoutTransition(item: TimelineItem): TimelineItem {
  if (!('transitionOut' in item)) return item
  const { transitionOut: _dropped, ...rest } = item
  return rest
}
