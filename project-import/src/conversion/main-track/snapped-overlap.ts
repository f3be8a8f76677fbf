import { secondsToTicks, type TimelineItem, walkItems } from '@kavrix/editor-document'
import { type ConversionState, measuredClipDuration } from '../conversion-state.ts'
import { itemExtent } from '../groups/item-extent.ts'
import { savedSpanOf } from '../saved-rows.ts'
import { moveEnd } from './extend-items.ts'

/**
 * Two items that were saved apart may overlap once a video was snapped to whole frames. The earlier
 * one then ends where the later one starts. Answers whether that was the case.
 */
export function undoSnappedOverlap(
  state: ConversionState,
  item: TimelineItem,
  next: TimelineItem,
): boolean {
  const { from } = itemExtent(state, next)
  const savedEnd = Math.max(...savedSpansOf(state, item).map((span) => span.to))
  const savedStart = Math.min(...savedSpansOf(state, next).map((span) => span.from))
  const late = timedItemsOf(item).filter((timed) => itemExtent(state, timed).to > from)
  if (secondsToTicks(savedEnd) > secondsToTicks(savedStart)) return false
  if (late.some((timed) => timed.kind === 'group' || timed.startTicks >= from)) return false
  for (const timed of late) {
    if (timed.kind !== 'group') moveEnd(timed, from - timed.startTicks - timed.durationTicks)
  }
  return true
}

/** The items that give an item its extent: itself, or what a group holds. */
function timedItemsOf(root: TimelineItem): TimelineItem[] {
  return [...walkItems([root])]
    .map(({ item }) => item)
    .filter((item) => item.kind !== 'group' || item.children.length === 0)
}

function savedSpansOf(state: ConversionState, root: TimelineItem) {
  return timedItemsOf(root).flatMap(({ id }) => {
    const clip = state.clipsById.get(id)?.clip
    return clip ? [savedSpanOf(clip, measuredClipDuration(state, clip))] : []
  })
}
