import { isOnFrameGrid, itemDurationTicks } from '../evaluation/index.ts'
import type { Composition, TimelineItem, VideoClip } from '../items/index.ts'
import { frameDurationTicks, type Tick } from '../time.ts'
import { startingAt } from './starting-at.ts'

const OFF_GRID = 'Edit must be on the project frame grid'

/** Refuses a time that a caller chose between two frames. */
export function expectOnFrameGrid(project: Composition, ticks: Tick): void {
  expectWholeFrames(project, ticks)
  if (ticks < 0) throw new Error(OFF_GRID)
}

/** The same for a time that may lie before the start of the project. */
export function expectWholeFrames({ timeline }: Composition, ticks: Tick): void {
  if (!Number.isSafeInteger(ticks) || ticks % frameDurationTicks(timeline.fps) !== 0) {
    throw new Error(OFF_GRID)
  }
}

/** The nearest whole number of frames. */
export function toWholeFrames({ timeline }: Composition, ticks: Tick): Tick {
  const frameTicks = frameDurationTicks(timeline.fps)
  return Math.round(ticks / frameTicks) * frameTicks
}

/** The whole frames that fit; none where there is no time. */
export function wholeFramesWithin({ timeline }: Composition, ticks: number): Tick {
  const frameTicks = frameDurationTicks(timeline.fps)
  return Math.max(0, Math.floor(ticks / frameTicks) * frameTicks)
}

/** The first time from a given one at which an item that was moved may start. */
export function nextStartFor(item: TimelineItem, ticks: Tick, fps: number): Tick {
  return isBoundToGrid(item, fps) ? ticks + missingToFrame(ticks, fps) : ticks
}

/** The same for an item that is placed anew, wherever it stood. */
export function nextPlaceFor(item: TimelineItem, ticks: Tick, fps: number): Tick {
  return nextStartFor(atGridStart(item), ticks, fps)
}

/** An item as it would stand if nothing were in its way. */
export function atGridStart<Item extends TimelineItem>(item: Item): Item {
  return { ...item, startTicks: 0 }
}

function missingToFrame(ticks: Tick, fps: number): Tick {
  const frameTicks = frameDurationTicks(fps)
  return (frameTicks - (ticks % frameTicks)) % frameTicks
}

/** A video at another speed than its own shows whole frames only when it starts on one. */
function isBoundToGrid(item: TimelineItem, fps: number): item is VideoClip {
  return (
    item.kind === 'video' && (item.speed ?? 1) !== 1 && isOnFrameGrid(item, item.startTicks, fps)
  )
}

/**
 * Items of the main row after a ripple. Texts, pictures and sounds may last any part of a frame; where
 * that would push a video off the frames it stood on, the item before it lasts until the next frame.
 */
export function keepVideosOnGrid(
  items: readonly TimelineItem[],
  earlierItems: readonly TimelineItem[],
  fps: number,
): TimelineItem[] {
  const kept: TimelineItem[] = []
  let earlierById: Map<string, TimelineItem> | undefined
  let shiftTicks = 0
  for (const item of items) {
    const startTicks = item.startTicks + shiftTicks
    const missing = item.kind === 'video' ? missingToFrame(startTicks, fps) : 0
    if (missing > 0) {
      earlierById ??= new Map(earlierItems.map((earlier) => [earlier.id, earlier]))
      const earlier = earlierById.get(item.id)
      if (earlier && isBoundToGrid(earlier, fps) && lengthenLastFlexible(kept, missing)) {
        shiftTicks += missing
      }
    }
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
