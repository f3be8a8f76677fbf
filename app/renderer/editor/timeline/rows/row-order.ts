/*
 * Decides which layers appear as rows, in what order, and which lanes stand between them.
 * `timelineRows` is the base: its indices are what row hits and dividers refer to, and
 * `timelineRowSlots` adds the caption and voice-over lanes without changing them. The end of the
 * content is measured over the same rows, so a hidden layer does not lengthen the timeline.
 */
import {
  allLayers,
  type Composition,
  itemDurationTicks,
  type Layer,
  type LayerRole,
  layerRole,
  ticksToSeconds,
} from '@kavrix/editor-document'

export type DisplayedRow = { layer: Layer; role: LayerRole }

export type RowSlot =
  | { kind: 'layer'; row: DisplayedRow; index: number }
  | { kind: 'captions'; sourceLayerId: string }
  | { kind: 'voiceOver' }

const PARKED_ROW_ID = 'brolls-parked'

export function timelineRowHeight(isMainRow: boolean): number {
  return isMainRow ? 46 : 25
}

/** The row that is drawn on top comes first; sound comes last. */
export function timelineRows(project: Composition): DisplayedRow[] {
  const rows = allLayers(project)
    .toReversed()
    .map((layer) => ({ layer, role: layerRole(project, layer) }))
    .filter(
      ({ layer, role }) =>
        layer.id !== PARKED_ROW_ID && (layer.clips.length > 0 || role === 'main'),
    )
  // Two filters keep the order within each group, so sound moves to the end without being
  // reshuffled.
  return [
    ...rows.filter(({ role }) => role !== 'audio'),
    ...rows.filter(({ role }) => role === 'audio'),
  ]
}

/** `voiceOverAbove` names the row below the voice-over lane; null puts the lane below all rows. */
export function timelineRowSlots(
  rows: readonly DisplayedRow[],
  captionedIds: ReadonlySet<string>,
  voiceOverAbove?: string | null,
): RowSlot[] {
  const slots: RowSlot[] = []
  for (const [index, row] of rows.entries()) {
    const { id } = row.layer
    // A row with both lanes has the voice-over on top, then the captions. An undefined
    // `voiceOverAbove` matches no row and gives no voice-over lane.
    if (voiceOverAbove === id) slots.push({ kind: 'voiceOver' })
    if (captionedIds.has(id)) slots.push({ kind: 'captions', sourceLayerId: id })
    slots.push({ kind: 'layer', row, index })
  }
  if (voiceOverAbove === null) slots.push({ kind: 'voiceOver' })
  return slots
}

export function rowSlotKey(slot: RowSlot): string {
  if (slot.kind === 'layer') return `layer:${slot.row.layer.id}`
  return slot.kind === 'captions' ? `captions:${slot.sourceLayerId}` : 'voice-over'
}

export function rowSlotHeight(slot: RowSlot): number {
  return timelineRowHeight(slot.kind === 'layer' && slot.row.role === 'main')
}

export function captionedLayerIds(
  project: Composition,
  generating: ReadonlySet<string>,
): Set<string> {
  // `generating` holds clip ids, so a layer gets its lane while captions are still being made.
  const captioned = allLayers(project).filter(({ clips }) =>
    clips.some((clip) => (clip.kind === 'video' && clip.captioned) || generating.has(clip.id)),
  )
  return new Set(captioned.map(({ id }) => id))
}

/**
 * Keyed by the project object, so this relies on edits making a new project rather than changing
 * one in place.
 */
const contentEnds = new WeakMap<Composition, number>()

export function contentEndSeconds(project: Composition): number {
  const known = contentEnds.get(project)
  if (known !== undefined) return known
  // Remains 0 for a project without clips.
  let endTicks = 0
  for (const { layer } of timelineRows(project)) {
    for (const clip of layer.clips) {
      endTicks = Math.max(endTicks, clip.startTicks + itemDurationTicks(clip))
    }
  }
  contentEnds.set(project, ticksToSeconds(endTicks))
  return ticksToSeconds(endTicks)
}
