/*
 * Keeps each B-roll over the moment of the source video that it was placed on while the main row
 * changes beneath it. A clip is read into source time through the `before` clips, then laid back
 * onto the film through the `after` clips. If its moment no longer plays, it waits in a hidden
 * row, still in source time, and later returns by the second step alone. Both steps add to the
 * `moments` of the shared context, so that list is complete only after parking and restoring have
 * both run.
 */
import {
  type CutMaterial,
  deepEqual,
  type EditorDocument,
  type FramedClip,
  isFramedClip,
  type Layer,
  type Tick,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'

import {
  BROLL_ROW_ID,
  isBrollClip,
  PARKED_BROLL_ROW_ID,
} from '../../../editor/media/b-roll-clips.ts'
import { contentEndOf } from './main-video.ts'
import { cutMaterialOf, floorToFrame, snapToFrame } from './rows.ts'
import type { SourceSpan } from './scenes.ts'

export type RebuildContext = {
  document: EditorDocument
  before: readonly VideoClip[]
  after: readonly VideoClip[]
  frame: Tick
  /** Filled with what B-rolls lose of their moments. */
  moments: CutMaterial['moments']
}

/** Probed a little inside its ends, which often lie right on a cut. */
function brollSourceSpan(
  clip: FramedClip,
  scenes: readonly VideoClip[],
  frame: Tick,
): SourceSpan | null {
  // At most half the clip, so that the two probes never pass each other.
  const margin = Math.min(frame, clip.durationTicks / 2)
  const from = clip.startTicks + margin
  const to = clip.startTicks + clip.durationTicks - margin
  const endOf = (main: VideoClip) => main.startTicks + main.durationTicks
  // A probe right on a cut belongs to the later clip at the start and to the earlier one at the
  // end.
  const first = scenes.find((main) => main.startTicks <= from && from < endOf(main))
  const last = scenes.find((main) => main.startTicks < to && to <= endOf(main))
  if (!first || !last) return null
  const sourceTimeAt = ({ contentInTicks, startTicks, speed = 1 }: VideoClip, ticks: Tick) =>
    contentInTicks + (ticks - startTicks) * speed
  // Main clips may play out of source order; a span that would run backwards is given up.
  if (sourceTimeAt(last, to) <= sourceTimeAt(first, from)) return null
  // The margin is added back here. A B-roll at 1000 lasting 400, over a main clip with start 0,
  // content from 5000 and speed 2, gives 7000 to 7800.
  const start = sourceTimeAt(first, from - margin)
  return { start: Math.max(0, Math.round(start)), end: Math.round(sourceTimeAt(last, to + margin)) }
}

/** The clip over the place where its moment plays now; null when that moment is cut. */
function remapToKeptRanges(
  clip: FramedClip,
  { start, end }: SourceSpan,
  { after, frame }: RebuildContext,
): FramedClip | null {
  const margin = Math.min(frame, (end - start) / 2)
  const covered = after.filter((main) => {
    const overlap =
      Math.min(end - margin, contentEndOf(main)) - Math.max(start + margin, main.contentInTicks)
    // Half a frame of film, measured in source ticks: at speed 2 and a frame of 40, that is 40
    // ticks of source.
    return overlap >= (frame / 2) * (main.speed ?? 1)
  })
  const [first] = covered
  if (!first) return null
  const outputTimeAt = ({ contentInTicks, startTicks, speed = 1 }: VideoClip, source: Tick) =>
    startTicks + (source - contentInTicks) / speed
  const firstKept = Math.max(start, first.contentInTicks)
  const startTicks = floorToFrame(outputTimeAt(first, firstKept), frame)
  // The furthest end counts, so a cut inside the moment leaves one clip running on over the join.
  const ends = covered.map((main) => outputTimeAt(main, Math.min(end, contentEndOf(main))))
  const skipped = snapToFrame((firstKept - start) / (first.speed ?? 1), frame)
  // For a moment from 2000 to 3000 and a main clip at 1200 whose content begins at 2400, the
  // result starts at 1200 and lasts 600. A video also skips its own first 400 ticks, to stay in
  // step; other kinds have nothing to skip. The length never falls below one frame.
  return {
    ...clip,
    startTicks,
    durationTicks: Math.max(snapToFrame(Math.max(...ends), frame) - startTicks, frame),
    contentInTicks: clip.contentInTicks + (clip.kind === 'video' ? skipped : 0),
  }
}

const placeOf = ({ startTicks, durationTicks, contentInTicks }: FramedClip) => ({
  startTicks,
  durationTicks,
  contentInTicks,
})

/** A B-roll placed in source time, over all of its moment even if a cut has left it a part. */
function momentOf(clip: FramedClip, { document, before, frame }: RebuildContext) {
  const span = brollSourceSpan(clip, before, frame)
  if (!span) return null
  const moment = { ...clip, startTicks: span.start, durationTicks: span.end - span.start }
  const moved = cutMaterialOf(document).moments.find(({ id }) => id === clip.id)
  // The full moment comes back only while the clip is exactly where the cut left it. Once it has
  // been moved or trimmed, its present place is its moment.
  return moved && deepEqual(placeOf(moment), moved.is) ? { ...moment, ...moved.was } : moment
}

/** Back from source time onto the film; null when the moment is cut. */
function followMoment(moment: FramedClip, context: RebuildContext): FramedClip | null {
  const { after, frame, moments } = context
  const start = moment.startTicks
  const end = start + moment.durationTicks
  const clip = remapToKeptRanges(moment, { start, end }, context)
  // Read back just as `momentOf` reads it, so that the noted `is` can later match to the tick.
  const span = clip && brollSourceSpan(clip, after, frame)
  // Up to a frame may be mere rounding and is not noted. Nor is a cut in the middle, which leaves
  // both ends in place.
  if (span && (span.start - start > frame || end - span.end > frame)) {
    const is = { ...placeOf(clip), startTicks: span.start, durationTicks: span.end - span.start }
    moments.push({ id: clip.id, was: placeOf(moment), is })
  }
  return clip
}

/**
 * Other clips, and B-rolls without a readable source span, stay as they are. The parked row is
 * left out of the result, so its clips must be taken from the rows with `parkedBrolls`.
 */
export function parkOutOfRangeBrolls(rows: readonly Layer[], context: RebuildContext) {
  const parked: TimelineItem[] = []
  function follow(clip: TimelineItem): TimelineItem[] {
    const moment = isBrollClip(clip, context.document) ? momentOf(clip, context) : null
    if (!moment) return [clip]
    const moved = followMoment(moment, context)
    if (!moved) parked.push(moment)
    return moved ? [moved] : []
  }
  const layers = rows
    .filter(({ id }) => id !== PARKED_BROLL_ROW_ID)
    .map((row) => ({ ...row, clips: row.clips.flatMap(follow) }))
  return { layers, parked }
}

/** The row of the parked ones is muted, too: a hidden row sounds. */
export function restoreParkedBrolls(
  rows: readonly Layer[],
  parkedBefore: readonly TimelineItem[],
  newlyParked: readonly TimelineItem[],
  context: RebuildContext,
): Layer[] {
  const returned: TimelineItem[] = []
  const parked = [...newlyParked]
  for (const clip of parkedBefore) {
    // These are in source time already and must not go through `momentOf` again.
    const moved = isFramedClip(clip) && followMoment(clip, context)
    if (moved) returned.push(moved)
    else parked.push(clip)
  }
  const parkedRow = { id: PARKED_BROLL_ROW_ID, hidden: true, muted: true, clips: parked }
  // A row that is there stays where it is: a logo may have been put over it.
  const home = rows.find(({ id }) => id === BROLL_ROW_ID)
  const filled = home && { ...home, clips: [...home.clips, ...returned] }
  return [
    ...(filled
      ? rows.map((row) => (row === home ? filled : row))
      : returned.length > 0
        ? insertIntoBrollRow(rows, returned)
        : rows),
    ...(parked.length > 0 ? [parkedRow] : []),
  ]
}

export function parkedBrolls(rows: readonly Layer[]): TimelineItem[] {
  return rows.find(({ id }) => id === PARKED_BROLL_ROW_ID)?.clips ?? []
}

/** The row of the cut-aways lies over every other row of pictures. */
export function insertIntoBrollRow(
  rows: readonly Layer[],
  clips: readonly TimelineItem[],
): Layer[] {
  const index = rows.findIndex(({ id }) => id === BROLL_ROW_ID)
  const existing = rows[index] ?? { id: BROLL_ROW_ID, clips: [] }
  const others = rows.filter((row) => row !== existing)
  // Without its own row among them, the index found here is one that `toSpliced` can use. A B-roll
  // row at 0 with pictures at 1 moves to 1, over them; one that is higher already keeps its place.
  const lastPictures = others.findLastIndex(
    (row) => row.id !== PARKED_BROLL_ROW_ID && row.clips.some(isFramedClip),
  )
  const filled = { ...existing, clips: [...existing.clips, ...clips] }
  return others.toSpliced(Math.max(index, lastPictures + 1), 0, filled)
}
