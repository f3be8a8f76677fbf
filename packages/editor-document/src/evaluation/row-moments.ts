import { captionSpanOf } from '../captions/index.ts'
import type { Layer, TimelineItem } from '../items/index.ts'
import type { Tick } from '../time.ts'
import { remembered } from '../validated.ts'
import { itemDurationTicks } from './item-duration.ts'
import { type TimeIndex, timeIndexOf } from './time-index.ts'

/** An item and the one after it, with which it may share a transition. */
export type RowMoment = { item: TimelineItem; next?: TimelineItem }

/** From the first to the last time at which the item, its transition or its captions may show. */
function reachOf({ item }: RowMoment) {
  const { startTicks } = item
  const endTicks = startTicks + itemDurationTicks(item)
  const times = [startTicks, endTicks]
  if ('transitionOut' in item && item.transitionOut) {
    const { beforeTicks, afterTicks } = item.transitionOut
    times.push(endTicks - beforeTicks, endTicks + afterTicks)
  }
  if (item.kind === 'video' && item.captioned) {
    const { contentInTicks, speed = 1 } = item
    const { fromTicks, toTicks } = captionSpanOf({}, item)
    const timelineTicksOf = (ticks: Tick): Tick => startTicks + (ticks - contentInTicks) / speed
    // A tick more than computed, so that rounding leaves no caption out.
    times.push(timelineTicksOf(fromTicks) - 1, timelineTicksOf(toTicks) + 1)
  }
  return { fromTicks: Math.min(...times), toTicks: Math.max(...times) }
}

const momentsOf = remembered((layer: Layer): TimeIndex<RowMoment> => {
  const moments = layer.clips.map((item, index) => ({ item, next: layer.clips[index + 1] }))
  return timeIndexOf(moments, reachOf)
})

/** Every item of a row that may show at a time, in the row's order; some of them may not. */
export function rowMomentsAt(layer: Layer, ticks: Tick): RowMoment[] {
  return momentsOf(layer)(ticks)
}
