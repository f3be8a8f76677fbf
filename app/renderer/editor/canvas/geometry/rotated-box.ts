export type Point = { x: number; y: number }

/** In project pixels, given by its centre; the rotation is in radians, clockwise. */
export type RotatedBox = Point & { width: number; height: number; rotation: number }

/** A place in a box: both run from -1 at its left or top edge to 1 at the opposite one. */
export type BoxPlace = { u: number; v: number }

export function turned({ x, y }: Point, angle: number): Point {
  const cos = Math.cos(angle)
  const sin = Math.sin(angle)
  return { x: x * cos - y * sin, y: x * sin + y * cos }
}

export function boxCorner(box: RotatedBox, u: number, v: number): Point {
  const offset = turned({ x: (u * box.width) / 2, y: (v * box.height) / 2 }, box.rotation)
  return { x: box.x + offset.x, y: box.y + offset.y }
}

function boxCorners(box: RotatedBox): Point[] {
  return [
    boxCorner(box, -1, -1),
    boxCorner(box, 1, -1),
    boxCorner(box, 1, 1),
    boxCorner(box, -1, 1),
  ]
}

export function boxToLocal(box: RotatedBox, point: Point): BoxPlace {
  const { x, y } = turned({ x: point.x - box.x, y: point.y - box.y }, -box.rotation)
  return { u: (x * 2) / box.width, v: (y * 2) / box.height }
}

/** The topmost of the entries that hold the point. */
export function hitTestBoxes<Entry extends { box: RotatedBox }>(
  entries: readonly Entry[],
  point: Point,
): Entry | undefined {
  return entries.findLast(({ box }) => {
    const { u, v } = boxToLocal(box, point)
    return Math.abs(u) <= 1 && Math.abs(v) <= 1
  })
}

/** The upright box around some points. */
export function boundsOf(points: readonly Point[]): RotatedBox {
  if (points.length === 0) throw new Error('Bounds need at least one box')
  const xs = points.map(({ x }) => x)
  const ys = points.map(({ y }) => y)
  const [left, right] = [Math.min(...xs), Math.max(...xs)]
  const [top, bottom] = [Math.min(...ys), Math.max(...ys)]
  return {
    x: (left + right) / 2,
    y: (top + bottom) / 2,
    width: right - left,
    height: bottom - top,
    rotation: 0,
  }
}

export function unionBounds(boxes: readonly RotatedBox[]): RotatedBox {
  return boundsOf(boxes.flatMap(boxCorners))
}
