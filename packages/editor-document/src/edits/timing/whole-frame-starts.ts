import { isOnFrameGrid, itemDurationTicks } from '../../evaluation/index.ts'
import type { Composition, TimelineItem } from '../../items/index.ts'
import type { Tick } from '../../time.ts'
import { frameFrom } from '../frame-grid.ts'
import { startingAt } from './starting-at.ts'

/**
 * The first time from a given one at which an item can start and still be shown: a video at another
 * speed than its own shows whole frames only when it starts on one, also inside a group.
 */
export function nextStartFor(project: Composition, item: TimelineItem, ticks: Tick): Tick {
  return needsWholeFrame(item, 0, project.timeline.fps) ? frameFrom(project, ticks) : ticks
}

/** `startTicks` counts from the start of the item on the row. */
function needsWholeFrame(item: TimelineItem, startTicks: Tick, fps: number): boolean {
  if (item.kind === 'group') {
    const childOffset = startTicks - item.contentInTicks
    return item.children.some((child) =>
      needsWholeFrame(child, childOffset + child.startTicks, fps),
    )
  }
  return item.kind === 'video' && (item.speed ?? 1) !== 1 && isOnFrameGrid(item, startTicks, fps)
}

/**
 * Items of the main row after a ripple. Texts, pictures and sounds may last any part of a frame; where
 * that would push a video between two frames, the item before it lasts until the next frame.
 */
export function keepWholeFrameStarts(
  project: Composition,
  items: readonly TimelineItem[],
): TimelineItem[] {
  const kept: TimelineItem[] = []
  let shiftTicks = 0
  for (const item of items) {
    const startTicks = item.startTicks + shiftTicks
    const missing = nextStartFor(project, item, startTicks) - startTicks
    if (missing > 0 && lengthenLastFlexible(kept, missing)) shiftTicks += missing
    kept.push(startingAt(item, item.startTicks + shiftTicks))
  }
  return kept
}

/** Lengthens the last item that is no video, and moves those after it. */
function lengthenLastFlexible(items: TimelineItem[], ticks: Tick): boolean {
  const index = items.findLastIndex(({ kind }) => kind !== 'video')
  const flexible = items[index]
  if (!flexible) return false
  items[index] = { ...flexible, durationTicks: itemDurationTicks(flexible) + ticks }
  for (let later = index + 1; later < items.length; later++) {
    items[later] = startingAt(items[later]!, items[later]!.startTicks + ticks)
  }
  return true
}
