import {
  type EditorDocument,
  itemDurationTicks,
  type Layer,
  type Tick,
  type TimelineItem,
} from '@kavrix/editor-document'

import { clipsOfScene, type Scene, mainClipsForRanges, scenesOf } from './main-clips.ts'
import { type KeptRange, mainRowOf } from './main-video.ts'
import { parkedBrolls, parkOutOfRangeBrolls, restoreParkedBrolls } from './parked-brolls.ts'
import { frameTicksOf, truncateRowAt, withFittingTransitions, withTimeline } from './rows.ts'

const endOf = (clips: readonly TimelineItem[]): Tick =>
  Math.max(0, ...clips.map((clip) => clip.startTicks + itemDurationTicks(clip)))

/** Lays the ranges end to end on the main row, and has every other row follow. */
export function rebuildAroundRanges(
  document: EditorDocument,
  ranges: readonly KeptRange[],
): EditorDocument {
  const mainRow = mainRowOf(document)
  const before = scenesOf(document)
  if (!mainRow || before.length === 0) return document
  const replaced = new Set<TimelineItem>(before.flatMap(clipsOfScene))
  const others = mainRow.clips.filter((clip) => !replaced.has(clip))
  const intro = others.filter(({ startTicks }) => startTicks < before[0]!.clip.startTicks)
  const after = mainClipsForRanges(document, ranges, endOf(intro))
  const context = {
    document,
    before: before.map(({ clip }) => clip),
    after: after.map(({ clip }) => clip),
    frame: frameTicksOf(document),
  }
  const outro = others.filter((clip) => !intro.includes(clip))
  const mainClips = followedBy([...intro, ...context.after], outro)

  function rebuild(rows: readonly Layer[]) {
    const emptied = rows.map((row) => ({
      ...row,
      clips: row === mainRow ? [] : row.clips.filter((clip) => !replaced.has(clip)),
    }))
    const { layers, parked } = parkOutOfRangeBrolls(emptied, context)
    const fill = (row: Layer) =>
      row.id === mainRow!.id
        ? { ...row, clips: mainClips }
        : withCellCopies(truncateRowAt(row, endOf(mainClips)), after)
    return { rows: layers.map(fill), parked }
  }

  const { layers, layersAboveCaptions } = document.project.timeline
  const below = rebuild(layers)
  const above = rebuild(layersAboveCaptions ?? [])
  const newlyParked = [...below.parked, ...above.parked]
  return withFittingTransitions(
    withTimeline(document, {
      layers: restoreParkedBrolls(below.rows, parkedBrolls(layers), newlyParked, context),
      ...(layersAboveCaptions && { layersAboveCaptions: above.rows }),
    }),
  )
}

function followedBy(clips: TimelineItem[], later: readonly TimelineItem[]): TimelineItem[] {
  return later.reduce((laid, clip) => [...laid, { ...clip, startTicks: endOf(laid) }], clips)
}

function withCellCopies(row: Layer, scenes: readonly Scene[]): Layer {
  const copies = scenes.flatMap((scene) => scene.copies).filter(({ layerId }) => layerId === row.id)
  if (copies.length === 0) return row
  const clips = [...row.clips, ...copies.map(({ clip }) => clip)]
  return { ...row, clips: clips.sort((a, b) => a.startTicks - b.startTicks) }
}
