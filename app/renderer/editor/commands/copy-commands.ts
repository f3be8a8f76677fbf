import {
  allLayers,
  composeEdits,
  type Composition,
  type EditResult,
  findClipOnLayers,
  insertItemAnywhere,
  isVisualClip,
  itemDurationTicks,
  type ItemPlacement,
  type Layer,
  layerAcceptsItem,
  mainLayerOf,
  type Tick,
  type TimelineItem,
  withNewIds,
} from '@kavrix/editor-document'

import type { EditorHost } from '../host/index.ts'
import { newRowAboveTop, onRow } from './placements.ts'
import { snapTicksToFrame } from './playhead.ts'
import { type SelectedEntry, selectedEntries } from './selection-commands.ts'

/** In display pixels, so that a copy does not hide its original. */
const pasteOffset = { x: 100, y: -100 }

type Copy = {
  item: TimelineItem
  placementIn: (project: Composition) => ItemPlacement
  /** The copy that this one may not come before. */
  follows?: TimelineItem
}

const copyItemAt = (item: TimelineItem, startTicks: Tick): TimelineItem => ({
  ...withNewIds(item, crypto.randomUUID()),
  startTicks,
})

/** On the main row a copy follows its original, which it can't hide, and fills the picture as that does. */
const copyBeside = (item: TimelineItem, startTicks: Tick): TimelineItem => {
  const copy = copyItemAt(item, startTicks)
  return copy.kind === 'group' || isVisualClip(copy) ? withPasteOffset(copy) : copy
}

function withPasteOffset<Item extends { transform: { x: number; y: number } }>(item: Item): Item {
  const { x, y } = item.transform
  return { ...item, transform: { ...item.transform, x: x + pasteOffset.x, y: y + pasteOffset.y } }
}

/** Items never change in place, so the entries themselves can be kept as the clipboard. */
export function copySelection(host: EditorHost): SelectedEntry[] {
  return selectedEntries(host)
}

export function duplicateSelection(host: EditorHost): void {
  const emptyRow: Layer = { id: crypto.randomUUID(), clips: [] }
  const copies = selectedEntries(host).map(({ item }): Copy => {
    const mainRow = mainLayerOf(host.project)
    if (!mainRow || layerAcceptsItem(host.project, emptyRow, item)) {
      return { item: copyBeside(item, item.startTicks), placementIn: newRowAboveTop }
    }
    return { item: copyItemAt(item, endOf(item)), placementIn: () => onRow(mainRow) }
  })
  // A copy on the main row pushes later clips away, so those are copied first.
  const onNewRows = copies.filter(({ placementIn }) => placementIn === newRowAboveTop)
  const onMainRow = copies
    .filter(({ placementIn }) => placementIn !== newRowAboveTop)
    .sort((a, b) => b.item.startTicks - a.item.startTicks)
  placeCopies(host, [...onMainRow, ...onNewRows])
}

export function pasteItems(
  host: EditorHost,
  entries: readonly SelectedEntry[],
  seconds: number,
): void {
  const inOrder = entries.toSorted((a, b) => a.item.startTicks - b.item.startTicks)
  const shift = snapTicksToFrame(host.project, seconds) - (inOrder[0]?.item.startTicks ?? 0)
  // The main row has no gaps, so a copy may land later there than was asked.
  let lastOnMainRow: TimelineItem | undefined
  const copies = inOrder.map((entry): Copy => {
    const copyAt = entry.main ? copyItemAt : copyBeside
    const item = copyAt(entry.item, entry.item.startTicks + shift)
    const follows = entry.main ? lastOnMainRow : undefined
    if (entry.main) lastOnMainRow = item
    return { item, placementIn: (project) => pastePlacementOf(project, entry, item), follows }
  })
  placeCopies(host, copies)
}

function pastePlacementOf(
  project: Composition,
  { layerId, main }: SelectedEntry,
  copy: TimelineItem,
): ItemPlacement {
  const row = allLayers(project).find(({ id }) => id === layerId)
  return row && (main || hasRoomFor(project, row, copy)) ? onRow(row) : newRowAboveTop(project)
}

function hasRoomFor(project: Composition, row: Layer, copy: TimelineItem): boolean {
  if (row.locked || !layerAcceptsItem(project, row, copy)) return false
  return !row.clips.some((item) => item.startTicks < endOf(copy) && copy.startTicks < endOf(item))
}

function placeCopies(host: EditorHost, copies: readonly Copy[]): void {
  if (copies.length === 0) return
  host.apply(composeEdits(copies.map((copy) => (project) => placeCopy(project, copy))))
  host.select({ kind: 'items', ids: copies.map(({ item }) => item.id) })
}

/** A copy keeps its distance to its original, which may stand between two frames. */
function placeCopy(project: Composition, { item, placementIn, follows }: Copy): EditResult {
  const earlier = follows && findClipOnLayers(project, follows.id)?.item
  const startTicks = Math.max(item.startTicks, earlier ? endOf(earlier) : 0)
  return insertItemAnywhere(project, project, placementIn(project), { ...item, startTicks })
}

function endOf(item: TimelineItem): Tick {
  return item.startTicks + itemDurationTicks(item)
}
