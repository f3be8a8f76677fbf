/*
 * Turns the options of a frame into open polylines in pixels. Each named side or corner is looked
 * up as a line of three or four points, its bends are replaced by arcs, and points that coincide
 * are dropped. A line left with fewer than two points disappears, so an arm of no length removes a
 * corner, while a side keeps its straight edge.
 */
import { FRAME_CORNERS, type FrameLook } from '../background-layer.ts'
import type { Point, Rect } from './rectangles.ts'

const CORNER_STEPS = 12

/** The lines of a frame: a bracket for each side, then an L for each corner. */
export function frameArms(rect: Rect, frame: FrameLook = {}, radiusPx = 0): Point[][] {
  // A share of the shorter side: 0.28 of a 100 by 40 box gives 11.2 px. Negative values count as
  // 0.
  const arm = Math.max(0, (frame.arm ?? 0.28) * Math.min(rect.width, rect.height))
  const [left, top, right, bottom] = [rect.x, rect.y, rect.x + rect.width, rect.y + rect.height]
  const at = (x: number, y: number) => ({ x, y })
  const lines = {
    left: [at(left + arm, top), at(left, top), at(left, bottom), at(left + arm, bottom)],
    right: [at(right - arm, top), at(right, top), at(right, bottom), at(right - arm, bottom)],
    top: [at(left, top + arm), at(left, top), at(right, top), at(right, top + arm)],
    bottom: [at(left, bottom - arm), at(left, bottom), at(right, bottom), at(right, bottom - arm)],
    tl: [at(left + arm, top), at(left, top), at(left, top + arm)],
    tr: [at(right - arm, top), at(right, top), at(right, top + arm)],
    bl: [at(left + arm, bottom), at(left, bottom), at(left, bottom - arm)],
    br: [at(right - arm, bottom), at(right, bottom), at(right, bottom - arm)],
  }
  const sides = frame.sides ?? []
  // All four corners are the default only while no side is named; an explicit `corners` is drawn
  // in addition to the sides.
  const corners = frame.corners ?? (sides.length > 0 ? [] : FRAME_CORNERS)
  return [...sides, ...corners]
    .map((name) => withoutRepeats(roundCorners(lines[name], radiusPx)))
    .filter((line) => line.length > 1)
}

/** Every corner is a right angle, so its arc is a quarter circle. */
function roundCorners(line: readonly Point[], radiusPx: number): Point[] {
  return line.flatMap((corner, index) => {
    const [before, after] = [line[index - 1], line[index + 1]]
    if (!before || !after) return [corner]
    const back = { x: before.x - corner.x, y: before.y - corner.y }
    const ahead = { x: after.x - corner.x, y: after.y - corner.y }
    const [backLength, aheadLength] = [Math.hypot(back.x, back.y), Math.hypot(ahead.x, ahead.y)]
    // Half of each neighbouring segment at most, so that the arcs at both ends of a shared segment
    // cannot overlap.
    const radius = Math.min(radiusPx, backLength / 2, aheadLength / 2)
    // Also keeps a segment of no length from becoming a divisor below.
    if (radius <= 0) return [corner]
    return Array.from({ length: CORNER_STEPS + 1 }, (_, step) => {
      const angle = (step / CORNER_STEPS) * (Math.PI / 2)
      // The arc starts `radius` before the corner and ends `radius` after it; halfway, both shares
      // amount to about 0.29 of the radius.
      const backShare = (radius * (1 - Math.sin(angle))) / backLength
      const aheadShare = (radius * (1 - Math.cos(angle))) / aheadLength
      return {
        x: corner.x + back.x * backShare + ahead.x * aheadShare,
        y: corner.y + back.y * backShare + ahead.y * aheadShare,
      }
    })
  })
}

/** A segment of no length has no direction to be stroked in. */
function withoutRepeats(line: readonly Point[]): Point[] {
  // Two arcs that each take half of a shared segment meet in one point, which would otherwise
  // stand in the line twice.
  return line.filter((point, index) => {
    const before = line[index - 1]
    return !before || Math.hypot(point.x - before.x, point.y - before.y) > 1e-6
  })
}
