import {
  allLayers,
  deepEqual,
  type EditorDocument,
  secondsToTicks,
  type Tick,
  type VideoClip,
  walkItems,
} from '@kavrix/editor-document'

import {
  clipCovering,
  isSameSourceClip,
  type KeptRange,
  mainAssetClips,
  mainRowOf,
} from './main-video.ts'
import { frameTicksOf, snapToFrame } from './rows.ts'

type CellCopy = { layerId: string; clip: VideoClip }

/** A cut of the main video, with its copies on other rows. */
export type Scene = { clip: VideoClip; copies: CellCopy[] }

type Piece = { source: Scene; contentInTicks: Tick; durationTicks: Tick; rangeIndex: number }

export function scenesOf(document: EditorDocument): Scene[] {
  const mainRow = mainRowOf(document)
  const rows = allLayers(document.project).filter((row) => row !== mainRow && !row.hidden)
  return mainAssetClips(document).map((clip) => ({
    clip,
    copies: rows.flatMap(({ id, clips }) =>
      clips.flatMap((other) => (isSameSourceClip(clip, other) ? { layerId: id, clip: other } : [])),
    ),
  }))
}

export const clipsOfScene = ({ clip, copies }: Scene): VideoClip[] => [
  clip,
  ...copies.map((copy) => copy.clip),
]

/** New scenes for the ranges, end to end from the start, and divided at the given times. */
export function mainClipsForRanges(
  document: EditorDocument,
  ranges: readonly KeptRange[],
  dividedAt: ReadonlySet<Tick>,
): Scene[] {
  const sources = scenesOf(document)
  if (sources.length === 0) return []
  const frame = frameTicksOf(document)
  const pieces = ranges.flatMap((range, index) => piecesOf(range, index, sources, frame, dividedAt))
  const idFor = createIdSource(document)
  let cursor = 0
  return pieces.map(({ source, rangeIndex, contentInTicks, durationTicks }, index) => {
    const cutOf = ({ speed: _speed, transitionOut, ...clip }: VideoClip): VideoClip => ({
      ...clip,
      ...(transitionOut && index < pieces.length - 1 && { transitionOut }),
      id: idFor(clip.id, rangeIndex),
      startTicks: cursor,
      contentInTicks,
      durationTicks,
    })
    const clip = cutOf(source.clip)
    const copies = source.copies.map((copy) => ({ ...copy, clip: cutOf(copy.clip) }))
    cursor += durationTicks
    return { clip, copies }
  })
}

/** A range is divided wherever the look of the old scenes changes inside it. */
function piecesOf(
  range: KeptRange,
  rangeIndex: number,
  sources: Scene[],
  frame: Tick,
  dividedAt: ReadonlySet<Tick>,
): Piece[] {
  const start = snapToFrame(secondsToTicks(range.startTime), frame)
  const end = start + snapToFrame(secondsToTicks(range.endTime - range.startTime), frame)
  if (end <= start) return []
  const startOf = ({ clip }: Scene) => snapToFrame(clip.contentInTicks, frame)
  const first = sources.find((scene) => startOf(scene) === start) ?? sceneAt(sources, start)
  const parts = [{ source: first, from: start }]
  for (const source of sources.toSorted((a, b) => startOf(a) - startOf(b))) {
    const from = startOf(source)
    const last = parts.at(-1)!
    const isDivided = dividedAt.has(source.clip.contentInTicks) || !looksAlike(source, last.source)
    if (from > last.from && from < end && isDivided) parts.push({ source, from })
  }
  return parts.map(({ source, from }, index) => ({
    source,
    rangeIndex,
    contentInTicks: from,
    durationTicks: (parts[index + 1]?.from ?? end) - from,
  }))
}

function sceneAt(scenes: Scene[], contentTicks: Tick): Scene {
  const distanceOf = ({ clip }: Scene) => Math.abs(clip.contentInTicks - contentTicks)
  return (
    scenes.find(({ clip }) => clipCovering([clip], contentTicks)) ??
    scenes.reduce((nearest, scene) => (distanceOf(scene) < distanceOf(nearest) ? scene : nearest))
  )
}

function looksAlike(one: Scene, other: Scene): boolean {
  const lookOf = ({ transform, crop, zoom, layout, backdrop, mask, captioned }: VideoClip) => [
    [transform, crop, zoom, layout, backdrop, mask],
    { ...captioned, fromTicks: undefined, toTicks: undefined },
  ]
  return deepEqual(clipsOfScene(one).map(lookOf), clipsOfScene(other).map(lookOf))
}

/** A clip's first piece keeps its id; later ones get an id that nothing in the document has. */
function createIdSource(document: EditorDocument): (id: string, rangeIndex: number) => string {
  const items = allLayers(document.project).flatMap(({ clips }) => [...walkItems(clips)])
  const taken = new Set(items.map(({ item }) => item.id))
  const reused = new Set<string>()
  return (id, rangeIndex) => {
    if (!reused.has(id)) {
      reused.add(id)
      return id
    }
    let number = rangeIndex
    while (taken.has(`${id}-${number}`)) number++
    taken.add(`${id}-${number}`)
    return `${id}-${number}`
  }
}
