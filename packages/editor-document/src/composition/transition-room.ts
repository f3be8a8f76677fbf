import { itemDurationTicks } from '../evaluation/index.ts'
import { isVisualClip, type TimelineItem } from '../items/index.ts'
import { TICKS_PER_SECOND, type Tick } from '../time.ts'

const LARGEST_GAP_TICKS = TICKS_PER_SECOND / 2

export type TransitionHandleLimits = {
  gapTicks: Tick
  maxBeforeTicks: Tick
  maxAfterTicks: (beforeTicks: Tick) => Tick
}

/** The room for a transition out of a clip; none where no visual clip follows closely enough. */
export function transitionHandleLimits(
  clip: TimelineItem,
  next: TimelineItem | undefined,
  previous?: TimelineItem,
): TransitionHandleLimits | undefined {
  if (!next || !isVisualClip(next)) return undefined
  const clipTicks = itemDurationTicks(clip)
  const nextTicks = itemDurationTicks(next)
  const gapTicks = next.startTicks - clip.startTicks - clipTicks
  if (Math.abs(gapTicks) > LARGEST_GAP_TICKS) return undefined
  return {
    gapTicks,
    maxBeforeTicks: clipTicks - reachedByTransitionOf(previous, clip.startTicks),
    maxAfterTicks: (beforeTicks) =>
      Math.min(nextTicks + gapTicks, 2 * Math.min(clipTicks, nextTicks) + gapTicks - beforeTicks),
  }
}

/** How far the transition of the item before reaches into what starts at a time. */
function reachedByTransitionOf(previous: TimelineItem | undefined, startTicks: Tick): Tick {
  if (!previous || !isVisualClip(previous) || !previous.transitionOut) return 0
  const gapTicks = startTicks - previous.startTicks - previous.durationTicks
  return Math.max(0, previous.transitionOut.afterTicks - gapTicks)
}
