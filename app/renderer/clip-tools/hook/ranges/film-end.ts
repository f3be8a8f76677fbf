import {
  allLayers,
  type CutMaterial,
  type EditorDocument,
  itemDurationTicks,
  type Layer,
  reconcileTransitions,
  type Tick,
  type TimelineItem,
} from '@kavrix/editor-document'

import { PARKED_BROLL_ROW_ID } from '../../../editor/media/b-roll-clips.ts'
import { cutEndsOf, endOf } from './item-ends.ts'
import { mainAssetClips, mainRowOf } from './main-video.ts'
import {
  cutMaterialOf,
  frameTicksOf,
  mapRows,
  withCutMaterial,
  withFittingTransitions,
  withTimeline,
} from './rows.ts'

/**
 * Ends every row with the film after the main row has changed. What began behind the talk moves with
 * its end; all else keeps its time. `before` tells where things stood.
 */
export function endRowsWithFilm(before: EditorDocument, after: EditorDocument): EditorDocument {
  if (mainAssetClips(before).length === 0) return withFittingTransitions(after)
  const delays = delaysBehindTalk(before)
  const talkEnd = endOf(mainAssetClips(after))
  const isBehind = ({ id }: TimelineItem) => delays.has(id)
  const whole = mapRows(withReturned(after, isBehind), (row) => ({
    ...row,
    clips: row.clips.map((item) =>
      isBehind(item) ? { ...item, startTicks: talkEnd + delays.get(item.id)! } : item,
    ),
  }))
  const mainRow = mainRowOf(whole)!
  const mainEnd = endOf(mainRow.clips)
  const picturesEnd = picturesEndOf(whole, isBehind)
  const reaches = reachesBehindMainRow(before)

  function endRow(row: Layer) {
    const isOverFilm = row !== mainRow && row.id !== PARKED_BROLL_ROW_ID
    const keepsTime = (item: TimelineItem) => isOverFilm && !isBehind(item)
    const behind = row.clips.filter(isBehind).map(({ startTicks }) => startTicks)
    const endFor = (item: TimelineItem) =>
      keepsTime(item)
        ? Math.min(mainEnd + (reaches.get(item.id) ?? Infinity), picturesEnd, ...behind)
        : Infinity
    const stayed = row.clips.filter((item) => item.startTicks < endFor(item))
    const ended = stayed.map((item) => endedAt(item, endFor(item)))
    const clips = reconcileTransitions(ended, [])
    const isPassed = (item: TimelineItem) =>
      keepsTime(item) && item.startTicks >= talkEnd - frameTicksOf(after)
    return {
      clips,
      out: row.clips.filter((item) => !stayed.includes(item)),
      ends: cutEndsOf(stayed, clips, isPassed),
    }
  }

  const layers: Layer[] = []
  const ends: CutMaterial['ends'] = []
  const ended = mapRows(whole, (row) => {
    const { clips, out, ends: cutEnds } = endRow(row)
    if (out.length > 0) layers.push({ ...row, clips: out })
    ends.push(...cutEnds)
    return { ...row, clips }
  })
  return withCutMaterial(withoutNewEmptyRows(ended, after), { layers, ends })
}

/** By how much the items of other rows begin later than the end of the talk. */
function delaysBehindTalk(document: EditorDocument): Map<string, Tick> {
  const mainRow = mainRowOf(document)
  const talk = mainAssetClips(document)
  const passed = new Map(
    cutMaterialOf(document).ends.map((end) => [end.id, end.isPassed ? end.startTicks : null]),
  )
  const delays = new Map<string, Tick>()
  for (const row of allLayers(document.project)) {
    if (row === mainRow || row.id === PARKED_BROLL_ROW_ID) continue
    for (const { id, startTicks } of row.clips) {
      const delay = startTicks - endOf(talk)
      // What is added at the end stands where the playhead did: on the last frame.
      if (delay >= -frameTicksOf(document) && passed.get(id) !== startTicks) delays.set(id, delay)
    }
  }
  return delays
}

/** How far items last beyond the main row: music under an end card goes on doing so. */
function reachesBehindMainRow(document: EditorDocument): Map<string, Tick> {
  const end = endOf(mainRowOf(document)?.clips ?? [])
  const items = allLayers(document.project).flatMap(({ clips }) => clips)
  return new Map(items.map((item) => [item.id, Math.max(0, endOf([item]) - end)]))
}

/** The film ends with its main row, or with the pictures that stand behind it on other rows. */
function picturesEndOf(document: EditorDocument, isBehind: (item: TimelineItem) => boolean): Tick {
  const isPicture = ({ kind }: TimelineItem) => kind !== 'audio' && kind !== 'effect'
  const pictures = allLayers(document.project)
    .filter(({ hidden }) => !hidden)
    .flatMap(({ clips }) => clips.filter((item) => isBehind(item) && isPicture(item)))
  return endOf([...(mainRowOf(document)?.clips ?? []), ...pictures])
}

/** Puts back what earlier cuts left behind the end of the film. */
function withReturned(
  document: EditorDocument,
  isBehind: (item: TimelineItem) => boolean,
): EditorDocument {
  const cut = new Map(cutMaterialOf(document).layers.map((row) => [row.id, row]))
  const mainEnd = endOf(mainRowOf(document)?.clips ?? [])
  const newRows: Layer[] = []
  const filled = mapRows(document, (row) => {
    const returned = cut.get(row.id)?.clips ?? []
    cut.delete(row.id)
    // Meanwhile something else may have been put there.
    const present = row.clips.filter((item) => !isBehind(item))
    const isTaken = (item: TimelineItem) =>
      item.startTicks < mainEnd && present.some((other) => meets(item, other))
    for (const item of returned.filter(isTaken)) {
      newRows.push({ ...row, id: `${row.id}-${item.id}`, clips: [item] })
    }
    const homecomers = returned.filter((item) => !isTaken(item))
    return { ...row, clips: homecomers.reduce(withInserted, row.clips) }
  })
  // The editor drops rows that have become empty.
  const { layers } = filled.project.timeline
  return withTimeline(filled, { layers: [...layers, ...newRows, ...cut.values()] })
}

const meets = (one: TimelineItem, other: TimelineItem): boolean =>
  one.startTicks < endOf([other]) && other.startTicks < endOf([one])

function withInserted(items: TimelineItem[], item: TimelineItem): TimelineItem[] {
  const next = items.findIndex(({ startTicks }) => startTicks > item.startTicks)
  return items.toSpliced(next === -1 ? items.length : next, 0, item)
}

function withoutNewEmptyRows(document: EditorDocument, before: EditorDocument): EditorDocument {
  const known = new Set(allLayers(before.project).map(({ id }) => id))
  const isKept = ({ id, clips }: Layer) => known.has(id) || clips.length > 0
  return withTimeline(document, { layers: document.project.timeline.layers.filter(isKept) })
}

function endedAt(item: TimelineItem, endTicks: Tick): TimelineItem {
  const isLonger = item.startTicks + itemDurationTicks(item) > endTicks
  return isLonger ? { ...item, durationTicks: endTicks - item.startTicks } : item
}
