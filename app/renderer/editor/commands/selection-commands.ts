/*
 * Turns the selection into edits: delete, split at the playhead, and closing the gap on the left.
 * Most of it rests on one lookup that maps the selected ids to items on unlocked rows, so a locked
 * item can stay selected without being changed. Captions and transitions are selected in other
 * ways and get their own paths when deleted.
 */
import {
  allLayers,
  composeEdits,
  findClipOnLayers,
  frameDurationTicks,
  isVisualClip,
  itemDurationTicks,
  layerRole,
  moveItemToRow,
  removeClipTransition,
  removeItems,
  splitItem,
  type TimelineItem,
} from '@kavrix/editor-document'

import { deleteSelectedCaption } from '../captions/index.ts'
import { type EditorHost, emptySelection } from '../host/index.ts'
import { playheadTicks } from './playhead.ts'

export type SelectedEntry = { item: TimelineItem; layerId: string; main: boolean }

/** The selected top-level items that may be edited, in the order of the selection. */
export function selectedEntries({ project, selection }: EditorHost): SelectedEntry[] {
  // Captions and transitions are no items, so commands built on this see an empty list for them.
  if (selection.kind !== 'items' || selection.ids.length === 0) return []
  const editable = new Map<string, SelectedEntry>()
  for (const layer of allLayers(project)) {
    if (layer.locked) continue
    const main = layerRole(project, layer) === 'main'
    for (const item of layer.clips) editable.set(item.id, { item, layerId: layer.id, main })
  }
  // Ids that are on a locked row, inside a group or no longer in the project drop out silently.
  return selection.ids.flatMap((id) => editable.get(id) ?? [])
}

export function selectAllItems({ project, select }: EditorHost): void {
  // Locked rows are included here; the lookup above leaves them out again when a command edits.
  const ids = allLayers(project).flatMap(({ clips }) => clips.map(({ id }) => id))
  select({ kind: 'items', ids })
}

export function splitAtPlayhead(host: EditorHost): void {
  if (!host.editor || host.selection.kind === 'transition') return
  const cut = playheadTicks(host)
  const selected = selectedEntries(host).map(({ item }) => item)
  const candidates =
    selected.length > 0
      ? selected
      : allLayers(host.project).flatMap(({ locked, clips }) => (locked ? [] : clips))
  // Both comparisons are strict, because a cut on the very start or end of an item would leave a
  // part with no length.
  const crossed = candidates.filter(
    (item) =>
      item.kind !== 'effect' &&
      item.startTicks < cut &&
      cut < item.startTicks + itemDurationTicks(item),
  )
  if (crossed.length === 0) return
  // The cuts are composed into one edit, and each split works on the project as the split before
  // it left it. Each needs a new id for the second part.
  host.apply(
    composeEdits(
      crossed.map(
        ({ id }) =>
          (project) =>
            splitItem(project, id, cut, crypto.randomUUID()),
      ),
    ),
  )
}

export function deleteSelection(host: EditorHost): void {
  const { selection } = host
  if (selection.kind === 'caption') {
    host.apply((project) => ({ project: deleteSelectedCaption(project, selection), dropped: [] }))
  } else if (selection.kind === 'transition') {
    deleteTransition(host, selection.clipId)
  } else {
    const ids = selectedEntries(host).map(({ item }) => item.id)
    // With nothing editable selected, the selection stays as it is instead of being cleared.
    if (ids.length === 0) return
    host.apply((project) => removeItems(project, ids))
  }
  host.select(emptySelection)
}

function deleteTransition(host: EditorHost, clipId: string): void {
  const item = findClipOnLayers(host.project, clipId)?.item
  // The clip may have gone or lost its transition since it was selected, and then no edit is
  // applied.
  if (!item || !isVisualClip(item) || !item.transitionOut) return
  host.apply((project) => ({ project: removeClipTransition(project, clipId), dropped: [] }))
}

/** Closes the gap before the one selected item. The main row has no gaps. */
export function moveSelectionLeft(host: EditorHost): void {
  const [entry, ...others] = selectedEntries(host)
  if (!entry || others.length > 0 || entry.main) return
  const { item, layerId } = entry
  // The item was just read from this same project, so it is found, and `indexOf` can look for the
  // very same object.
  const { clips } = findClipOnLayers(host.project, item.id)!.layer
  // For the first item the index is -1, which gives undefined, and the gap then starts at 0.
  const before = clips[clips.indexOf(item) - 1]
  const gapFrom = before ? before.startTicks + itemDurationTicks(before) : 0
  const frame = frameDurationTicks(host.project.timeline.fps)
  const gap = item.startTicks - gapFrom
  // Less than a frame can't be closed. With frames of 100 ticks and an end at 250, an item at 300
  // already has the earliest start, while one at 600 moves to 300. An overlap gives a negative gap
  // and is moved too.
  if (gap >= 0 && gap < frame) return
  // The item before may end between two frames, where no edit can place a clip.
  const start = Math.ceil(gapFrom / frame) * frame
  host.apply((project) => moveItemToRow(project, item.id, { kind: 'layer', layerId }, start))
}
