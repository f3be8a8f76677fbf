/*
 * Point and rectangle arithmetic for the background geometry. Arguments are left unchanged, but a
 * result can be the very object passed in, as from `rotatedBounds` at 0 degrees. The union of
 * nothing is `undefined`, because an empty rectangle would count as the point 0, 0 and pull the
 * bounds there.
 */
import type { Edges } from '../background-layer.ts'

export type Point = { x: number; y: number }
export type Rect = { x: number; y: number; width: number; height: number }

export const EMPTY_RECT: Readonly<Rect> = { x: 0, y: 0, width: 0, height: 0 }

export function centreOf({ x, y, width, height }: Rect): Point {
  return { x: x + width / 2, y: y + height / 2 }
}

export function cornersOf({ x, y, width, height }: Rect): Point[] {
  return [
    { x, y },
    { x: x + width, y },
    { x: x + width, y: y + height },
    { x, y: y + height },
  ]
}

/**
 * A rectangle of no size still counts by its position, which `boundsOfPoints` relies on.
 */
export function unionRect(a: Rect, b: Rect): Rect {
  const x = Math.min(a.x, b.x)
  const y = Math.min(a.y, b.y)
  const width = Math.max(a.x + a.width, b.x + b.width) - x
  return { x, y, width, height: Math.max(a.y + a.height, b.y + b.height) - y }
}

export function unionOfRects(rects: readonly Rect[]): Rect | undefined {
  return rects.length > 0 ? rects.reduce(unionRect) : undefined
}

export function boundsOfPoints(points: readonly Point[]): Rect | undefined {
  return unionOfRects(points.map(({ x, y }) => ({ x, y, width: 0, height: 0 })))
}

export function intersectRect(a: Rect, b: Rect): Rect {
  const x = Math.max(a.x, b.x)
  const y = Math.max(a.y, b.y)
  // Rectangles that do not meet give a size of 0 and not a negative one: spans 0 to 10 and 20 to
  // 30 yield x 20, width 0.
  const width = Math.max(0, Math.min(a.x + a.width, b.x + b.width) - x)
  return { x, y, width, height: Math.max(0, Math.min(a.y + a.height, b.y + b.height) - y) }
}

/**
 * Negative edges shrink the rectangle, and nothing stops the size from falling below 0.
 */
export function padRect(rect: Rect, [top, right, bottom, left]: Edges): Rect {
  return {
    x: rect.x - left,
    y: rect.y - top,
    width: rect.width + left + right,
    height: rect.height + top + bottom,
  }
}

export function inflateRect(rect: Rect, margin: number): Rect {
  return padRect(rect, [margin, margin, margin, margin])
}

/** The upright bounds of a rectangle turned about its centre. */
export function rotatedBounds(rect: Rect, degrees: number): Rect {
  if (degrees === 0) return rect
  // Absolute values suffice because the corners lie symmetrically about the centre: 100 by 40
  // turned by 90 degrees or by -90 becomes 40 by 100.
  const cos = Math.abs(Math.cos((degrees * Math.PI) / 180))
  const sin = Math.abs(Math.sin((degrees * Math.PI) / 180))
  const width = rect.width * cos + rect.height * sin
  const height = rect.width * sin + rect.height * cos
  const centre = centreOf(rect)
  return { x: centre.x - width / 2, y: centre.y - height / 2, width, height }
}
