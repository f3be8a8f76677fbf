import { secondsToTicks, type Tick, type TimelineItem, walkItems } from '@kavrix/editor-document'

import { type ConversionState, measuredClipDuration } from './conversion-state.ts'
import { savedSpanOf } from './saved-rows.ts'

/**
 * How long after one item the next was saved to start. Snapping a video to whole frames may have
 * brought them closer, or apart.
 */
export function savedGapOf(state: ConversionState, item: TimelineItem, next: TimelineItem): Tick {
  const savedEnd = Math.max(...savedSpansOf(state, item).map((span) => span.to))
  const savedStart = Math.min(...savedSpansOf(state, next).map((span) => span.from))
  return secondsToTicks(savedStart) - secondsToTicks(savedEnd)
}

function savedSpansOf(state: ConversionState, root: TimelineItem) {
  return [...walkItems([root])].flatMap(({ item }) => {
    const isFilledGroup = item.kind === 'group' && item.children.length > 0
    const clip = isFilledGroup ? undefined : state.clipsById.get(item.id)?.clip
    return clip ? [savedSpanOf(clip, measuredClipDuration(state, clip))] : []
  })
}
