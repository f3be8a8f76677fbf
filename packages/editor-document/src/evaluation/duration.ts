import { captionSpanOf } from '../captions/index.ts'
import { allLayers, type Composition, type Layer, type TimelineItem } from '../items/index.ts'
import { frameDurationTicks, type Tick } from '../time.ts'
import { remembered } from '../validated.ts'
import { itemDurationTicks } from './item-duration.ts'
import { walkItems } from './walk-items.ts'

const rowEndTicks = remembered((layer: Layer): Tick => lastEndOf(layer.clips))

function lastEndOf(items: readonly TimelineItem[]): Tick {
  return items.reduce((end, item) => Math.max(end, item.startTicks + itemDurationTicks(item)), 0)
}

/** Shown captions count too: they may outlast their clip. */
export const compositionDurationTicks = remembered((project: Composition): Tick => {
  const shown = allLayers(project).filter((layer) => !layer.hidden)
  return Math.max(
    0,
    ...shown.map(rowEndTicks),
    ...shown.map((layer) => captionsEnd(project, layer)),
  )
})

function captionsEnd({ captions }: Composition, layer: Layer): Tick {
  if (!captions) return 0
  let end = 0
  for (const { item, startTicks, hidden, scopeToTicks } of walkItems(layer.clips)) {
    if (hidden || item.kind !== 'video' || !item.captioned) continue
    const span = captionSpanOf(captions, item)
    if (span.hidden) continue
    const length = (span.toTicks - item.contentInTicks) / (item.speed ?? 1)
    end = Math.max(end, Math.min(scopeToTicks, Math.round(startTicks + length)))
  }
  return end
}

export function compositionFrameCount(project: Composition): number {
  return Math.ceil(compositionDurationTicks(project) / frameDurationTicks(project.timeline.fps))
}
