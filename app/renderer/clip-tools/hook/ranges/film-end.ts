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
import { cutMaterialOf, frameTicksOf, mapRows, withCutMaterial, withTimeline } from './rows.ts'

/**
 * Ends every row with the pictures after the main row has changed. What began behind the talk moves
 * with its end; all else keeps its time. `before` tells where things stood.
 */
export function endRowsWithFilm(before: EditorDocument, after: EditorDocument): EditorDocument {
  const delays = delaysBehindTalk(before)
  const talkEnd = endOf(mainAssetClips(after))
  const isBehind = ({ id }: TimelineItem) => delays.has(id)
  const whole = mapRows(withReturned(after), (row) => ({
    ...row,
    clips: row.clips.map((item) =>
      isBehind(item) ? { ...item, startTicks: talkEnd + delays.get(item.id)! } : item,
    ),
  }))
  const mainRow = mainRowOf(whole)
  const picturesEnd = picturesEndOf(whole, isBehind)

  const layers: Layer[] = []
  const ends: CutMaterial['ends'] = []
  const ended = mapRows(whole, (row) => {
    const isOverFilm = row !== mainRow && row.id !== PARKED_BROLL_ROW_ID
    const startsBehind = row.clips.filter(isBehind).map(({ startTicks }) => startTicks)
    const end = isOverFilm ? Math.min(picturesEnd, ...startsBehind) : Infinity
    const isOut = (item: TimelineItem) => !isBehind(item) && item.startTicks >= end
    const out = row.clips.filter(isOut)
    if (out.length > 0) layers.push({ ...row, clips: out })
    const stayed = row.clips.filter((item) => !isOut(item))
    const shortened = stayed.map((item) => (isBehind(item) ? item : endedAt(item, end)))
    const clips = reconcileTransitions(shortened, [])
    const isPassed = (item: TimelineItem) =>
      isOverFilm && !isBehind(item) && item.startTicks >= talkEnd
    ends.push(...cutEndsOf(stayed, clips, isPassed))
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
  if (talk.length === 0) return delays
  for (const row of allLayers(document.project)) {
    if (row === mainRow || row.id === PARKED_BROLL_ROW_ID) continue
    for (const { id, startTicks } of row.clips) {
      const delay = startTicks - endOf(talk)
      // A title may begin between two frames.
      if (delay > -frameTicksOf(document) && passed.get(id) !== startTicks) delays.set(id, delay)
    }
  }
  return delays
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
function withReturned(document: EditorDocument): EditorDocument {
  const cut = new Map(cutMaterialOf(document).layers.map((row) => [row.id, row]))
  const filled = mapRows(document, (row) => {
    const returned = cut.get(row.id)?.clips ?? []
    cut.delete(row.id)
    return { ...row, clips: returned.reduce(withInserted, row.clips) }
  })
  // The editor drops rows that have become empty.
  const { layers } = filled.project.timeline
  return withTimeline(filled, { layers: [...layers, ...cut.values()] })
}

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
