import type { ClipStroke } from '@kavrix/editor-document'

import type { Graphics } from '../../scene-graph/index.ts'

type Point = { x: number; y: number }
/** A corner of an outline, and how far along it lies. */
type Corner = Point & { along: number }

/** In stroke widths, as along the edge of a clip without a mask. */
const DASH_LENGTHS = { long_dash: 4, dash: 2, dot: 0.5 }
const GAP_LENGTH = 1.5

/** Back to where it began. */
function cornersOf(coordinates: readonly number[]): Corner[] {
  const corners: Corner[] = []
  for (let index = 0; index <= coordinates.length; index += 2) {
    const x = coordinates[index % coordinates.length]!
    const y = coordinates[(index + 1) % coordinates.length]!
    const last = corners.at(-1)
    const along = last ? last.along + Math.hypot(x - last.x, y - last.y) : 0
    if (along > 0 || !last) corners.push({ x, y, along })
  }
  return corners
}

function pointAt(corners: readonly Corner[], along: number): Point {
  const next = corners.findIndex((corner) => corner.along > along)
  if (next <= 0) return corners.at(next)!
  const [from, to] = [corners[next - 1]!, corners[next]!]
  const share = (along - from.along) / (to.along - from.along)
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }
}

/** Breaks the lines of a drawing of closed shapes into dashes, as many as fit without a seam. */
export function dashOutline(
  graphics: Graphics,
  style: Exclude<ClipStroke['style'], 'solid'>,
  width: number,
  colour: number,
): void {
  graphics.finishPoly()
  graphics.geometry.updateBatches()
  const outlines = graphics.geometry.graphicsData.map(({ points }) => cornersOf(points))
  graphics.clear().lineStyle(width, colour)
  const period = DASH_LENGTHS[style] + GAP_LENGTH
  for (const corners of outlines) {
    const length = corners.at(-1)!.along
    const count = Math.max(1, Math.round(length / (period * Math.max(1, width))))
    for (let dash = 0; dash < count; dash += 1) {
      const start = (dash * length) / count
      const end = start + ((length / count) * DASH_LENGTHS[style]) / period
      const between = corners.filter(({ along }) => along > start && along < end)
      const [first, ...rest] = [pointAt(corners, start), ...between, pointAt(corners, end)]
      graphics.moveTo(first!.x, first!.y)
      for (const { x, y } of rest) graphics.lineTo(x, y)
    }
  }
}
