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
  const guests = others.map((clip) => ({ clip, beforeTicks: momentAfter(clip, before) }))
  const dividedAt = new Set(guests.map(({ beforeTicks }) => beforeTicks))
  const { after, seated } = seat(mainClipsForRanges(document, ranges, dividedAt), guests)
  const context = {
    document,
    before: before.map(({ clip }) => clip),
    after: after.map(({ clip }) => clip),
    frame: frameTicksOf(document),
  }
  const mainClips = [...seated, ...context.after].sort((a, b) => a.startTicks - b.startTicks)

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

/** Any other clip of the main row, with the moment of the main video that it stands before. */
type Guest = { clip: TimelineItem; beforeTicks: Tick }

function momentAfter({ startTicks }: TimelineItem, [first, ...later]: readonly Scene[]): Tick {
  if (startTicks < first!.clip.startTicks) return -Infinity
  return later.find(({ clip }) => clip.startTicks > startTicks)?.clip.contentInTicks ?? Infinity
}

/** Lays the scenes end to end, each guest before the first scene that follows its moment. */
function seat(scenes: readonly Scene[], guests: readonly Guest[]) {
  const waiting = [...guests]
  const seated: TimelineItem[] = []
  let cursor = 0
  function seatUntil(contentTicks: Tick): void {
    while (waiting[0] && waiting[0].beforeTicks <= contentTicks) {
      const { clip } = waiting.shift()!
      seated.push({ ...clip, startTicks: cursor })
      cursor += itemDurationTicks(clip)
    }
  }
  const after = scenes.map(({ clip, copies }) => {
    seatUntil(clip.contentInTicks)
    const startTicks = cursor
    cursor += clip.durationTicks
    return {
      clip: { ...clip, startTicks },
      copies: copies.map((copy) => ({ ...copy, clip: { ...copy.clip, startTicks } })),
    }
  })
  seatUntil(Infinity)
  return { after, seated }
}

function withCellCopies(row: Layer, scenes: readonly Scene[]): Layer {
  const copies = scenes.flatMap((scene) => scene.copies).filter(({ layerId }) => layerId === row.id)
  if (copies.length === 0) return row
  const clips = [...row.clips, ...copies.map(({ clip }) => clip)]
  return { ...row, clips: clips.sort((a, b) => a.startTicks - b.startTicks) }
}
