/*
 * Closes small gaps on the main track by stretching the items beside them. Both edges follow one
 * pattern: the effect windows that touched the old edge move along with the item, and the two
 * extensions are reported.
 */
import type { Tick } from '@kavrix/editor-document'
import type { ConversionState } from '../conversion-state.ts'
import { contentEndOf, moveEffectEdges, speedOf, type TimedItem } from '../effect-edges.ts'

/** Draws a first item that starts at most a frame late back to the start of the timeline. */
export function extendToStart({ frameTicks, report }: ConversionState, item: TimedItem): void {
  const lateTicks = item.startTicks
  if (lateTicks <= 0 || lateTicks > frameTicks) return
  // A gap on the timeline costs source content by speed: 40 late ticks at speed 2 need 80.
  const neededTicks = Math.round(lateTicks * speedOf(item))
  const hasEarlierContent = item.contentInTicks >= neededTicks
  // Without enough earlier content, contentInTicks goes below 0; a gif or lottie may do that only
  // when it clamps.
  const canHold = (item.kind !== 'gif' && item.kind !== 'lottie') || item.wrap === 'clamp'
  if (!hasEarlierContent && !canHold) return
  // Given the check above, a video passes only when it is exactly one frame late.
  if (item.kind === 'video' && lateTicks % frameTicks !== 0) return

  moveEffectEdges(item, 'fromTicks', item.contentInTicks, item.contentInTicks - neededTicks)
  item.startTicks = 0
  item.durationTicks += lateTicks
  item.contentInTicks -= neededTicks
  const filling = hasEarlierContent ? 'with earlier source content' : 'holding its first frame'
  report({
    code: 'main-track-start-extended',
    path: `clip:${item.id}`,
    message: `Main track started ${lateTicks} ticks after 0; first clip extended back to 0 ${filling}`,
    details: { clipId: item.id, extendedTicks: lateTicks, heldFirstFrame: !hasEarlierContent },
  })
}

/** Moves the end of an item, later or earlier. */
export function moveEnd(item: TimedItem, ticks: Tick): void {
  // Taken before the duration changes, because effect windows are matched against the old end
  // exactly.
  const contentEnd = contentEndOf(item)
  item.durationTicks += ticks
  moveEffectEdges(item, 'toTicks', contentEnd, contentEndOf(item))
}

export function extendToNext(
  { report }: ConversionState,
  item: TimedItem,
  nextClipId: string,
  gapTicks: Tick,
): void {
  moveEnd(item, gapTicks)
  report({
    code: 'main-track-gap-closed',
    path: `clip:${item.id}`,
    message: `Main track had a ${gapTicks}-tick gap after this clip, at most a frame; the clip is extended to the next one`,
    details: { clipId: item.id, nextClipId, extendedTicks: gapTicks },
  })
}
