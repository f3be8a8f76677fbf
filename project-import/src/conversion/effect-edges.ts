/*
 * Helpers for the timing of a single timeline item: its speed, where its source content ends, and
 * effect windows that stay attached to a moved edge.
 */
import { type GroupItem, isVisualClip, type Tick, type TimelineItem } from '@kavrix/editor-document'

export type TimedItem = Exclude<TimelineItem, GroupItem>

export function speedOf(item: TimedItem): number {
  return ('speed' in item ? item.speed : undefined) ?? 1
}

/**
 * Source content runs at the item's speed: from contentInTicks 100, a duration of 200 at speed 2
 * ends at 500.
 */
export function contentEndOf(item: TimedItem): Tick {
  return item.contentInTicks + Math.round(item.durationTicks * speedOf(item))
}

/** An effect that reached an edge of its clip follows that edge. */
export function moveEffectEdges(
  item: TimedItem,
  edge: 'fromTicks' | 'toTicks',
  from: Tick,
  to: Tick,
): void {
  if (!isVisualClip(item)) return
  for (const window of item.effects ?? []) {
    if (window[edge] === from) window[edge] = to
  }
}
