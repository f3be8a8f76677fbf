/*
 * Picks the vertical position, in display pixels, for a headline laid over the picture during a
 * span of time. The main row's video that overlaps the span longest, its layout cells and the
 * clips that copy its moment are turned into boxes. The position is then the middle of a gap
 * between stacked boxes, else half of the free band above them, else a fixed share of the height,
 * pushed down past small pictures.
 */
import {
  allLayers,
  type Composition,
  type Layer,
  type TimelineItem,
  type VideoClip,
} from '../items/index.ts'
import type { Tick } from '../time.ts'

/** What is needed of a document. */
type Film = { project: Composition }

/** Shares of the display's height. */
const HEADLINE_HEIGHT = 0.18
/**
 * Boxes may overlap by this share and still count as stacked: 38.4 pixels at a height of 1920.
 */
const TOLERANCE = 0.02
const MIN_BAND = 0.12
const CLEARANCE = 0.06

/**
 * An id that matches no row gives undefined; the fallback id applies just where none is set.
 */
export function mainRowOf({ project: { timeline } }: Film): Layer | undefined {
  return timeline.layers.find(({ id }) => id === (timeline.mainLayerId ?? 'main'))
}

/** A clip on another row that shows the same moment in another cell of a layout. */
export function isSameSourceClip(clip: VideoClip, other: TimelineItem): other is VideoClip {
  // Times must match exactly, so a copy trimmed by one tick no longer counts.
  return (
    other.kind === 'video' &&
    other.id !== clip.id &&
    other.startTicks === clip.startTicks &&
    other.durationTicks === clip.durationTicks &&
    other.contentInTicks === clip.contentInTicks &&
    other.video.assetId === clip.video.assetId
  )
}

type Span = { startTicks: Tick; durationTicks: Tick }
type Box = { top: number; bottom: number; left: number; right: number }

function videoBoxesDuring(film: Film, span: Span): Box[] {
  const overlapOf = ({ startTicks, durationTicks }: Span) =>
    Math.min(startTicks + durationTicks, span.startTicks + span.durationTicks) -
    Math.max(startTicks, span.startTicks)
  // The sort is stable, so of two videos with equal overlap the earlier in the row wins.
  const [clip] = (mainRowOf(film)?.clips ?? [])
    .filter((item): item is VideoClip => item.kind === 'video' && overlapOf(item) > 0)
    .sort((a, b) => overlapOf(b) - overlapOf(a))
  if (!clip) return []
  const copies = allLayers(film.project).flatMap(({ clips }) =>
    clips.filter((other) => isSameSourceClip(clip, other)),
  )
  return [clip, ...(clip.layout?.cells ?? []), ...copies].map(
    ({ transform: { x, y, width, height } }) => ({
      top: y - height / 2,
      bottom: y + height / 2,
      left: x - width / 2,
      right: x + width / 2,
    }),
  )
}

/**
 * The comparison is strict: boxes that merely touch side by side share no column.
 */
const sharesColumn = (a: Box, b: Box) => Math.min(a.right, b.right) > Math.max(a.left, b.left)

/**
 * Pairs each box with those below it in a shared column, unless a third box stands between; a
 * bottom at 900 and a top at 1000 give 950.
 */
function gapMidpoints(boxes: Box[], tolerance: number): number[] {
  const isBetween = (box: Box, upper: Box, lower: Box) =>
    box !== upper &&
    box !== lower &&
    box.top < lower.top &&
    box.bottom > upper.bottom &&
    sharesColumn(box, upper) &&
    sharesColumn(box, lower)
  return boxes.flatMap((upper) =>
    boxes
      .filter((lower) => lower !== upper && lower.top >= upper.bottom - tolerance)
      .filter((lower) => sharesColumn(upper, lower))
      .filter((lower) => !boxes.some((box) => isBetween(box, upper, lower)))
      .map((lower) => (upper.bottom + lower.top) / 2),
  )
}

/** Clear of the speaker: between two cells, above a small video, or below a small picture. */
export function hookTextDefaultY(film: Film, span: Span): number {
  const { width, height } = film.project.display
  const boxes = videoBoxesDuring(film, span)
  const [gap] = gapMidpoints(boxes, TOLERANCE * height).sort(
    (a, b) => Math.abs(a - height / 2) - Math.abs(b - height / 2),
  )
  if (gap !== undefined) return gap
  // Without boxes this is Infinity, hence the length check before it is used.
  const highestTop = Math.min(...boxes.map(({ top }) => top))
  if (boxes.length > 0 && highestTop >= MIN_BAND * height) return highestTop / 2

  const probe = HEADLINE_HEIGHT * height
  // Boxes of half the display's area or more are left out, so a headline stays on top of a full
  // picture. At 1080 by 1920 the probe is 345.6; a centred box 1000 wide from 200 to 800 moves the
  // headline to 915.2.
  const inTheWay = boxes.filter(
    ({ top, bottom, left, right }) =>
      left <= width / 2 &&
      width / 2 <= right &&
      top <= probe &&
      probe <= bottom &&
      (right - left) * (bottom - top) < (width * height) / 2,
  )
  return Math.max(probe, ...inTheWay.map(({ bottom }) => bottom + CLEARANCE * height))
}
