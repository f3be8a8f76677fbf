/*
 * Decides on which layer a new row effect goes, where it starts and how long it lasts. It picks a
 * row, snaps the playhead to the frame grid and walks the row's items to find the gap.
 */
import {
  allLayers,
  type Composition,
  compositionDurationTicks,
  frameDurationTicks,
  itemDurationTicks,
  type ItemPlacement,
  layerRole,
  secondsToTicks,
  type Tick,
} from '@kavrix/editor-document'

const LONGEST_TICKS = secondsToTicks(3)
const SHORTEST_TICKS = secondsToTicks(0.2)

type RowEffectPlace = { placement: ItemPlacement; startTicks: Tick; durationTicks: Tick }

/** The first free span from the playhead on, above the selected row or else above all. */
export function rowEffectPlaceOf(
  project: Composition,
  selectedRowId: string | undefined,
  playhead: Tick,
): RowEffectPlace | undefined {
  const rows = allLayers(project)
  const selectedIndex = rows.findIndex(({ id }) => id === selectedRowId)
  // An unmatched row has index -1, which finds nothing, so the last timeline layer becomes the
  // anchor.
  const anchor = rows[selectedIndex] ?? project.timeline.layers.at(-1)
  if (!anchor) return undefined
  const above = selectedIndex < 0 ? undefined : rows[selectedIndex + 1]
  const row = [above, anchor].find((row) => row && layerRole(project, row) === 'effects')

  const frame = frameDurationTicks(project.timeline.fps)
  let startTicks = Math.round(playhead / frame) * frame
  let limit = compositionDurationTicks(project)
  // Needs the items in start order. From tick 50 with items at 0–80, 80–100 and 160–200, the start
  // moves to 80, then 100, and the limit drops to 160, leaving 60 ticks.
  for (const item of row?.clips.toSorted((a, b) => a.startTicks - b.startTicks) ?? []) {
    if (item.startTicks > startTicks) limit = Math.min(limit, item.startTicks)
    else startTicks = Math.max(startTicks, item.startTicks + itemDurationTicks(item))
  }
  // Rounded down to whole frames so the effect cannot run into the next item. A start past the
  // limit gives a negative length and is refused below.
  const durationTicks = Math.floor(Math.min(LONGEST_TICKS, limit - startTicks) / frame) * frame
  if (durationTicks < SHORTEST_TICKS) return undefined
  const placement: ItemPlacement = row
    ? { kind: 'layer', layerId: row.id }
    : { kind: 'newLayer', next: anchor.id, side: 'above' }
  return { placement, startTicks, durationTicks }
}
