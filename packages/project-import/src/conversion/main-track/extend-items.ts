/*
 * Lengthens an item at its start or its end so that the main track begins at 0 and has no gap of a
 * frame or less, and reports each change. `extendToStart` checks for itself whether it may act,
 * while `extendToNext` relies on its caller for the size of the gap.
 */
import type { Tick } from '@kavrix/editor-document'

import type { ConversionState } from '../conversion-state.ts'
import { holdsFirstFrame, retime, speedOf, type TimedItem } from '../retime-item.ts'

/** Draws a first item that starts at most a frame late back to the start of the timeline. */
export function extendToStart({ frameTicks, report }: ConversionState, item: TimedItem): void {
  const lateTicks = item.startTicks
  if (lateTicks <= 0 || lateTicks > frameTicks) return
  // Source time runs at the item's speed: 100 ticks late at speed 2 needs 200 ticks of earlier
  // content.
  const neededTicks = Math.round(lateTicks * speedOf(item))
  const hasEarlierContent = item.contentInTicks >= neededTicks
  if (!hasEarlierContent && !holdsFirstFrame(item)) return
  // As `lateTicks` is at most a frame here, a video passes only when it is late by exactly one.
  if (item.kind === 'video' && lateTicks % frameTicks !== 0) return

  retime(item, 0, lateTicks + item.durationTicks, item.contentInTicks - neededTicks)
  const filling = hasEarlierContent ? 'with earlier source content' : 'holding its first frame'
  report({
    code: 'main-track-start-extended',
    path: `clip:${item.id}`,
    message: `Main track started ${lateTicks} ticks after 0; first clip extended back to 0 ${filling}`,
    details: { clipId: item.id, extendedTicks: lateTicks, heldFirstFrame: !hasEarlierContent },
  })
}

export function extendToNext(
  { report }: ConversionState,
  item: TimedItem,
  nextClipId: string,
  gapTicks: Tick,
): void {
  retime(item, item.startTicks, item.startTicks + item.durationTicks + gapTicks)
  report({
    code: 'main-track-gap-closed',
    path: `clip:${item.id}`,
    message: `Main track had a ${gapTicks}-tick gap after this clip, at most a frame; the clip is extended to the next one`,
    details: { clipId: item.id, nextClipId, extendedTicks: gapTicks },
  })
}
