import { type GroupItem, isVisualClip, type Tick, type TimelineItem } from '@kavrix/editor-document'

export type TimedItem = Exclude<TimelineItem, GroupItem>

export function speedOf(item: TimedItem): number {
  return ('speed' in item ? item.speed : undefined) ?? 1
}

function contentEndOf(item: TimedItem): Tick {
  return item.contentInTicks + Math.round(item.durationTicks * speedOf(item))
}

/** Whether an item that starts before its material shows the first frame until then. */
export function holdsFirstFrame(item: TimedItem): boolean {
  return (item.kind !== 'gif' && item.kind !== 'lottie') || item.wrap === 'clamp'
}

/** Moves the ends of an item. An effect that reached an edge of it follows that edge. */
export function retime(
  item: TimedItem,
  from: Tick,
  to: Tick,
  contentInTicks = item.contentInTicks,
): void {
  const saved = { from: item.contentInTicks, to: contentEndOf(item) }
  item.startTicks = from
  item.durationTicks = to - from
  item.contentInTicks = contentInTicks
  moveEffectEdges(item, 'toTicks', saved.to, contentEndOf(item))
  moveEffectEdges(item, 'fromTicks', saved.from, contentInTicks)
}

function moveEffectEdges(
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
