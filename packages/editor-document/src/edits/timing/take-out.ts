import { itemDurationTicks } from '../../evaluation/index.ts'
import type { Composition, Layer, TimelineItem } from '../../items/index.ts'
import { isMainLayer } from '../layer-roles.ts'
import { replaceLayerItems } from '../map-items.ts'
import { startingAt } from './starting-at.ts'

/** A row without one of its items, to be placed again; the main row closes up meanwhile. */
export function takeOut(project: Composition, layer: Layer, item: TimelineItem): Composition {
  const length = isMainLayer(project, layer) ? itemDurationTicks(item) : 0
  const rest = layer.clips.flatMap((other) => {
    if (other === item) return []
    return [
      other.startTicks > item.startTicks ? startingAt(other, other.startTicks - length) : other,
    ]
  })
  return replaceLayerItems(project, layer.id, rest)
}
