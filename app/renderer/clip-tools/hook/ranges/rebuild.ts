import {
  allLayers,
  type CutMaterial,
  type EditorDocument,
  type Layer,
  type TimelineItem,
} from '@kavrix/editor-document'

import { endRowsWithFilm } from './film-end.ts'
import { withOwnEnds } from './item-ends.ts'
import { mainClipsForRanges } from './main-clips.ts'
import { type KeptRange, mainRowOf } from './main-video.ts'
import { parkedBrolls, parkOutOfRangeBrolls, restoreParkedBrolls } from './parked-brolls.ts'
import { frameTicksOf, withCutMaterial, withTimeline } from './rows.ts'
import { clipsOfScene, isScene, type Scene, scenesOf } from './scenes.ts'

/**
 * Lays the ranges end to end on the main row, and has every other row follow. Every cut, restore and
 * trim goes through here. The teaser is one of the pictures that stand before the talk, so it stays
 * as it is, and whatever began over it does, too.
 */
export function rebuildWithHook(
  document: EditorDocument,
  ranges: readonly KeptRange[],
): EditorDocument {
  const whole = withOwnEnds(document)
  const mainRow = mainRowOf(whole)
  const before = scenesOf(whole)
  if (!mainRow || before.length === 0) return document
  const { film, cut } = mainClipsForRanges(whole, ranges)
  const scenes = film.filter(isScene)
  const moments: CutMaterial['moments'] = []
  const context = {
    document,
    before: before.map(({ clip }) => clip),
    after: scenes.map(({ clip }) => clip),
    frame: frameTicksOf(document),
    moments,
  }
  const replaced = new Set<TimelineItem>(before.flatMap(clipsOfScene))

  function rebuild(rows: readonly Layer[]) {
    const others = rows.map((row) => ({
      ...row,
      clips: row === mainRow ? [] : row.clips.filter((clip) => !replaced.has(clip)),
    }))
    const { layers, parked } = parkOutOfRangeBrolls(others, context)
    const fill = (row: Layer) =>
      row.id === mainRow!.id
        ? { ...row, clips: film.map(({ clip }) => clip) }
        : withCellCopies(row, scenes)
    return { rows: layers.map(fill), parked }
  }

  const { layersAboveCaptions } = whole.project.timeline
  const layers = withCellRows(whole, scenes)
  const below = rebuild(layers)
  const above = rebuild(layersAboveCaptions ?? [])
  const newlyParked = [...below.parked, ...above.parked]
  const rebuilt = withTimeline(whole, {
    layers: restoreParkedBrolls(below.rows, parkedBrolls(layers), newlyParked, context),
    ...(layersAboveCaptions && { layersAboveCaptions: above.rows }),
  })
  return endRowsWithFilm(document, withCutMaterial(rebuilt, { scenes: cut, moments }))
}

/** With the rows that the editor has dropped, as the last scene that they showed was cut. */
function withCellRows(document: EditorDocument, scenes: readonly Scene[]): Layer[] {
  const { layers } = document.project.timeline
  const present = new Set(allLayers(document.project).map(({ id }) => id))
  const needed = scenes.flatMap(({ copies }) => copies.map(({ layerId }) => layerId))
  const missing = [...new Set(needed)].filter((id) => !present.has(id))
  const place = layers.indexOf(mainRowOf(document)!) + 1
  return layers.toSpliced(place, 0, ...missing.map((id) => ({ id, clips: [] })))
}

function withCellCopies(row: Layer, scenes: readonly Scene[]): Layer {
  const copies = scenes.flatMap((scene) => scene.copies).filter(({ layerId }) => layerId === row.id)
  if (copies.length === 0) return row
  const clips = [...row.clips, ...copies.map(({ clip }) => clip)]
  return { ...row, clips: clips.sort((a, b) => a.startTicks - b.startTicks) }
}
