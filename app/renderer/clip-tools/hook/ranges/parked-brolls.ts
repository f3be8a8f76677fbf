import {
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
import { floorToFrame, snapToFrame } from './rows.ts'

export type RebuildContext = {
  document: EditorDocument
  before: readonly VideoClip[]
  after: readonly VideoClip[]
  frame: Tick
}

/** Ticks of the main video's content. */
type SourceRange = { start: Tick; end: Tick }

/** Probed a little inside its ends, which often lie right on a cut. */
function brollSourceRange(clip: FramedClip, { before, frame }: RebuildContext): SourceRange | null {
  const margin = Math.min(frame, clip.durationTicks / 2)
  const from = clip.startTicks + margin
  const to = clip.startTicks + clip.durationTicks - margin
  const endOf = (main: VideoClip) => main.startTicks + main.durationTicks
  const first = before.find((main) => main.startTicks <= from && from < endOf(main))
  const last = before.find((main) => main.startTicks < to && to <= endOf(main))
  if (!first || !last) return null
  const sourceTimeAt = ({ contentInTicks, startTicks, speed = 1 }: VideoClip, ticks: Tick) =>
    contentInTicks + (ticks - startTicks) * speed
  const [start, end] = [sourceTimeAt(first, from), sourceTimeAt(last, to)]
  return end > start ? { start: Math.round(start - margin), end: Math.round(end + margin) } : null
}

/** The clip over the place where its moment plays now; null when that moment is cut. */
function remapToKeptRanges(
  clip: FramedClip,
  { start, end }: SourceRange,
  { after, frame }: RebuildContext,
): FramedClip | null {
  const margin = Math.min(frame, (end - start) / 2)
  const covered = after.filter((main) => {
    const overlap =
      Math.min(end - margin, contentEndOf(main)) - Math.max(start + margin, main.contentInTicks)
    return overlap >= (frame / 2) * (main.speed ?? 1)
  })
  const [first] = covered
  if (!first) return null
  const outputTimeAt = ({ contentInTicks, startTicks, speed = 1 }: VideoClip, source: Tick) =>
    startTicks + (source - contentInTicks) / speed
  const firstKept = Math.max(start, first.contentInTicks)
  const startTicks = floorToFrame(outputTimeAt(first, firstKept), frame)
  const ends = covered.map((main) => outputTimeAt(main, Math.min(end, contentEndOf(main))))
  const skipped = snapToFrame((firstKept - start) / (first.speed ?? 1), frame)
  return {
    ...clip,
    startTicks,
    durationTicks: Math.max(snapToFrame(Math.max(...ends), frame) - startTicks, frame),
    contentInTicks: clip.contentInTicks + (clip.kind === 'video' ? skipped : 0),
  }
}

/** A parked clip is placed in source time. */
export function parkOutOfRangeBrolls(rows: readonly Layer[], context: RebuildContext) {
  const parked: TimelineItem[] = []
  function follow(clip: TimelineItem): TimelineItem[] {
    if (!isBrollClip(clip, context.document)) return [clip]
    const range = brollSourceRange(clip, context)
    if (!range) return [clip]
    const moved = remapToKeptRanges(clip, range, context)
    if (moved) return [moved]
    const startTicks = Math.max(0, range.start)
    parked.push({ ...clip, startTicks, durationTicks: range.end - startTicks })
    return []
  }
  const layers = rows
    .filter(({ id }) => id !== PARKED_BROLL_ROW_ID)
    .map((row) => ({ ...row, clips: row.clips.flatMap(follow) }))
  return { layers, parked }
}

export function restoreParkedBrolls(
  rows: readonly Layer[],
  parkedBefore: readonly TimelineItem[],
  newlyParked: readonly TimelineItem[],
  context: RebuildContext,
): Layer[] {
  const returned: TimelineItem[] = []
  const parked = [...newlyParked]
  for (const clip of parkedBefore) {
    const moved =
      isFramedClip(clip) &&
      remapToKeptRanges(
        clip,
        { start: clip.startTicks, end: clip.startTicks + clip.durationTicks },
        context,
      )
    if (moved) returned.push(moved)
    else parked.push(clip)
  }
  return [
    ...(returned.length > 0 ? insertIntoBrollRow(rows, returned) : rows),
    ...(parked.length > 0 ? [{ id: PARKED_BROLL_ROW_ID, hidden: true, clips: parked }] : []),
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
  const lastPictures = others.findLastIndex(
    (row) => row.id !== PARKED_BROLL_ROW_ID && row.clips.some(isFramedClip),
  )
  const filled = { ...existing, clips: [...existing.clips, ...clips] }
  return others.toSpliced(Math.max(index, lastPictures + 1), 0, filled)
}
