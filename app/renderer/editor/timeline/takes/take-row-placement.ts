import {
  type Composition,
  type EditResult,
  placeItem,
  type TimelineItem,
} from '@kavrix/editor-document'

import { timelineRows } from '../rows/index.ts'

/** A recorded take goes onto its lane's row, else a camera over the pictures and a voice below the sound. */
export function takeRowPlacement(
  project: Composition,
  laneLayerId: string | undefined,
  item: TimelineItem,
): EditResult {
  if (laneLayerId !== undefined) {
    return placeItem(project, { kind: 'layer', layerId: laneLayerId }, item)
  }
  const rows = timelineRows(project)
  if (item.kind === 'video') {
    const top = rows.find(({ role }) => role === 'content' || role === 'main') ?? rows[0]
    if (!top) throw new Error('A camera take needs a row to go over')
    return placeItem(project, { kind: 'newLayer', next: top.layer.id, side: 'above' }, item)
  }
  const bottom =
    rows.findLast(({ role }) => role === 'audio') ??
    rows.find(({ role }) => role === 'main') ??
    rows.at(-1)
  if (!bottom) throw new Error('A voice-over needs a row to go under')
  return placeItem(project, { kind: 'newLayer', next: bottom.layer.id, side: 'below' }, item)
}
