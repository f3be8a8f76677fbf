import { isDeepStrictEqual } from 'node:util'

import {
  allLayers,
  type EditorDocument,
  type Layer,
  mainRowOf,
  type Tick,
  type TimelineItem,
} from '@kavrix/editor-document'
import {
  cutMaterialOf,
  mapRows,
  withCutMaterial,
  withTimeline,
} from '@kavrix/editor-document/kept-ranges'

import { FRAME_TICKS } from '../../projects/document-time.ts'
import { areInOneShape, type Versions } from './clip-versions.ts'
import { inShape } from './item-shape.ts'
import { isLike, itemsOver } from './items-over.ts'

const endOf = ({ startTicks, durationTicks = 0 }: TimelineItem): Tick => startTicks + durationTicks

const filmEndOf = (document: EditorDocument): Tick =>
  Math.max(0, ...(mainRowOf(document)?.clips ?? []).map(endOf))

/** What lasted until the end of the film does so when that is longer. */
function lastingAsIn(own: EditorDocument, cut: EditorDocument): EditorDocument {
  const [before, end] = [own, cut].map(filmEndOf) as [Tick, Tick]
  const lasting = itemsOver(own).filter((item) => Math.abs(endOf(item) - before) < FRAME_TICKS)
  const ids = new Set(lasting.map(({ id }) => id))
  return mapRows(cut, (row) => ({
    ...row,
    clips: row.clips.map((item) =>
      ids.has(item.id) && endOf(item) < end
        ? { ...item, durationTicks: end - item.startTicks }
        : item,
    ),
  }))
}

function withItem(document: EditorDocument, row: Layer, item: TimelineItem): EditorDocument {
  const there = allLayers(document.project).find(({ id }) => id === row.id)
  const isFree = there?.clips.every(
    (other) => endOf(other) <= item.startTicks || endOf(item) <= other.startTicks,
  )
  if (there && isFree) {
    const clips = [...there.clips, item].toSorted((one, other) => one.startTicks - other.startTicks)
    return mapRows(document, (each) => (each === there ? { ...each, clips } : each))
  }
  const id = there ? `${row.id}-${item.id}` : row.id
  const { layers } = document.project.timeline
  return withTimeline(document, { layers: [...layers, { ...row, id, clips: [item] }] })
}

/** When it is seen or heard, and as what it is known */
const OWN_FIELDS = ['id', 'startTicks', 'durationTicks', 'contentInTicks']

/**
 * What lies over somebody's own film, in a new cut of it and with what the new clip brings: that is left out where it
 * was taken away by hand, and looks as they have left it where they have changed it.
 */
export function withItemsOf(
  next: EditorDocument,
  { made, own }: Versions,
  cut: EditorDocument,
): EditorDocument {
  const isInShape = areInOneShape(own, next)
  const [before, left, wanted] = [itemsOver(made), itemsOver(own), itemsOver(next)]

  const asWanted = (item: TimelineItem): TimelineItem => {
    const shaped = isInShape ? item : inShape(item, own.project.display, next.project.display)
    const [was, is] = [before, left].map((items) => Object(items.find(isLike(item))))
    const news = Object.entries(wanted.find(isLike(item)) ?? {}).filter(
      ([field]) =>
        field === 'text' ||
        (field === 'transform' && !isInShape) ||
        (!OWN_FIELDS.includes(field) && isDeepStrictEqual(was[field], is[field])),
    )
    return { ...shaped, ...Object.fromEntries(news) } as TimelineItem
  }

  const main = mainRowOf(cut)?.id
  const rowAsWanted = (row: Layer): Layer =>
    row.id === main ? row : { ...row, clips: row.clips.map(asWanted) }
  const changed = withCutMaterial(mapRows(lastingAsIn(own, cut), rowAsWanted), {
    layers: cutMaterialOf(cut).layers.map(rowAsWanted),
  })
  const there = itemsOver(changed)
  const isGone = (item: TimelineItem): boolean =>
    before.some(isLike(item)) && !left.some(isLike(item))
  return allLayers(next.project)
    .filter(({ id }) => id !== mainRowOf(next)?.id)
    .flatMap((row) => row.clips.map((item) => ({ row, item })))
    .filter(({ item }) => !there.some(isLike(item)) && !isGone(item))
    .reduce((document, { row, item }) => withItem(document, row, item), changed)
}
