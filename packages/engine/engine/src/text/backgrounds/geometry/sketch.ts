/*
 * Builds a loop drawn by hand around a text and cuts it into stretches behind and before it.
 * `sketchLoops` yields one polyline, which `sketchSegments` splits by the angle about the centre
 * of the box. Each stretch notes where it begins and ends as a share of the whole length, so that,
 * with `trimPolyline`, the stretches can be revealed one after another as a single line.
 */
import type { SketchLook, SketchSector } from '../background-layer.ts'
import { clampRange } from '../clamp-range.ts'
import { boundsOfPoints, centreOf, type Point, type Rect } from './rectangles.ts'
import { seededNoise } from './seeded-noise.ts'

/** A stretch of the loop on one side of the text; `from` and `to` are fractions of the loop. */
export type SketchSegment = { points: Point[]; front: boolean; from: number; to: number }

/**
 * Carries the end of the line past its start, so that the loop looks closed.
 */
const OVERSHOOT_TURNS = 0.17
const STEPS_PER_TURN = 64
/**
 * Not a whole number, so the waves fall in other places on each turn.
 */
const WOBBLES_PER_RADIAN = 2.7

/** In eighths of a turn, clockwise from the right. */
const SECTOR_ANGLES: Record<SketchSector, number> = {
  r: 0,
  br: 1,
  b: 2,
  bl: 3,
  l: 4,
  tl: -3,
  t: -2,
  tr: -1,
}

/** The pen starts left of the top and spirals outwards, clockwise. */
export function sketchLoops(rect: Rect, sketch: SketchLook = {}, seed = 0): Point[] {
  const { wobble = 0.055, drift = 0.09, tilt = 0.09 } = sketch
  const turns = clampRange(Math.round(sketch.loops ?? 2), 1, 5) + OVERSHOOT_TURNS
  const steps = Math.round(turns * STEPS_PER_TURN)
  const phase = seededNoise(seed, 1) * 2 * Math.PI
  const start = -Math.PI / 2 - 0.35 - seededNoise(seed, 2) * 0.3
  const centre = centreOf(rect)
  return Array.from({ length: steps + 1 }, (_, step) => {
    const along = step / steps
    const angle = start + along * turns * 2 * Math.PI
    // `drift` widens the spiral steadily, by 9 percent over its whole course at the default, which
    // keeps later turns from covering the first.
    const reach = (1 + drift * along) * (1 + Math.sin(angle * WOBBLES_PER_RADIAN + phase) * wobble)
    // The factors here and below make the ellipse larger than the box: 100 by 40 gives half axes
    // of 53 and 26 before drift and wobble.
    const x = Math.cos(angle) * (rect.width / 2) * 1.06 * reach
    const y = Math.sin(angle) * (rect.height / 2) * 1.3 * reach
    return {
      x: centre.x + x * Math.cos(tilt) - y * Math.sin(tilt),
      y: centre.y + x * Math.sin(tilt) + y * Math.cos(tilt),
    }
  })
}

export function sketchBounds(rect: Rect, sketch: SketchLook = {}, seed = 0): Rect {
  return boundsOfPoints(sketchLoops(rect, sketch, seed)) ?? rect
}

/** Cuts the loop, in the order of drawing, where it passes between behind and before the text. */
export function sketchSegments(
  points: readonly Point[],
  rect: Rect,
  frontSectors: readonly SketchSector[] = [],
): SketchSegment[] {
  const runs = splitSketchFront(points, centreOf(rect), frontSectors)
  // The fallback avoids a division by 0 when the points have no length between them.
  const total = lengthOf(points) || 1
  let walked = 0
  return runs.map((run) => {
    const from = walked / total
    walked += lengthOf(run.points)
    // The last stretch ends at exactly 1, whatever rounding the sum has gathered.
    return { ...run, from, to: run === runs.at(-1) ? 1 : walked / total }
  })
}

function splitSketchFront(
  points: readonly Point[],
  centre: Point,
  sectors: readonly SketchSector[],
) {
  const runs: { points: Point[]; front: boolean }[] = []
  for (const point of points) {
    const angle = Math.atan2(point.y - centre.y, point.x - centre.x)
    // True within an eighth of a turn on either side of the sector's middle, so `b` covers 45 to
    // 135 degrees and neighbouring sectors overlap. The cosine makes the jump from 180 to -180
    // degrees harmless.
    const front = sectors.some(
      (sector) => Math.cos(angle - (SECTOR_ANGLES[sector] * Math.PI) / 4) >= Math.SQRT1_2,
    )
    const open = runs.at(-1)
    // The point at which the side changes ends the old run and also starts the new one, so the
    // line has no gap there.
    open?.points.push(point)
    if (open?.front !== front) runs.push({ points: [point], front })
  }
  // Only the last run can hold a single point, and that point already closes the run before it.
  return runs.filter((run) => run.points.length > 1)
}

/** The first part of a line, by length. */
export function trimPolyline(points: readonly Point[], fraction: number): readonly Point[] {
  if (fraction >= 1) return points
  let left = fraction * lengthOf(points)
  // Written this way round so that NaN is caught together with zero and negative lengths.
  if (!(left > 0)) return []
  for (let index = 1; index < points.length; index++) {
    const [from, to] = [points[index - 1]!, points[index]!]
    const length = Math.hypot(to.x - from.x, to.y - from.y)
    // As `left` is above 0, a segment that passes this test has a length, and the division below
    // is sound.
    if (length >= left) {
      const share = left / length
      const end = { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }
      return [...points.slice(0, index), end]
    }
    left -= length
  }
  // Reached when rounding leaves a tiny rest after the last segment.
  return points
}

/**
 * After the slice, `points[index]` is the point before `to`. Fewer than two points give 0.
 */
function lengthOf(points: readonly Point[]): number {
  return points
    .slice(1)
    .reduce(
      (sum, to, index) => sum + Math.hypot(to.x - points[index]!.x, to.y - points[index]!.y),
      0,
    )
}
