/*
 * Places the padded box of a layer and turns its shape into an ellipse, a polygon or a rounded
 * rectangle. Padding and offset are multiples of the font size, while corner radii are fractions
 * of the shorter side. The seed affects only the torn ends of a tape.
 */
import type { BoxShape, LayerBox } from '../background-layer.ts'
import { clampRange } from '../clamp-range.ts'
import { centreOf, type Point, type Rect } from './rectangles.ts'
import { seededNoise } from './seeded-noise.ts'

export type ShapeGeometry =
  | { kind: 'ellipse'; cx: number; cy: number; rx: number; ry: number }
  | { kind: 'polygon'; points: Point[] }
  | ({ kind: 'roundedRect'; radius: number } & Rect)

const TAPE_NOTCH = 0.022
const TAPE_STEPS = 5

/**
 * At font size 50, a left padding of 0.2 moves the left edge out by 10 px and widens the box by as
 * much; an offset moves the box without resizing it. Negative padding can shrink the size to 0 but
 * not below.
 */
export function paddedBackgroundBox(text: Rect, fontSizePx: number, box: LayerBox = {}): Rect {
  const [top, right, bottom, left] = box.padding ?? [0, 0, 0, 0]
  const [offsetX, offsetY] = box.offset ?? [0, 0]
  return {
    x: text.x + (offsetX - left) * fontSizePx,
    y: text.y + (offsetY - top) * fontSizePx,
    width: Math.max(0, text.width + (left + right) * fontSizePx),
    height: Math.max(0, text.height + (top + bottom) * fontSizePx),
  }
}

/**
 * A pill ignores the fraction. For a 100 by 40 box it gets 20 px, while a fraction of 0.25 gives
 * 10.
 */
export function backgroundCornerRadius(rect: Rect, shape: BoxShape, fraction = 0): number {
  return Math.min(rect.width, rect.height) * (shape === 'pill' ? 0.5 : clampRange(fraction, 0, 0.5))
}

export function backgroundShapeGeometry(
  rect: Rect,
  shape: BoxShape = 'rect',
  radiusFraction = 0,
  seed = 0,
): ShapeGeometry {
  const { x: cx, y: cy } = centreOf(rect)
  switch (shape) {
    case 'oval':
      return { kind: 'ellipse', cx, cy, rx: rect.width / 2, ry: rect.height / 2 }
    case 'circle': {
      // Half the diagonal, so that the circle encloses the corners of the box.
      const radius = Math.hypot(rect.width, rect.height) / 2
      return { kind: 'ellipse', cx, cy, rx: radius, ry: radius }
    }
    case 'tape':
      return { kind: 'polygon', points: tapeOutline(rect, seed) }
    case 'rect':
    case 'pill':
      return {
        kind: 'roundedRect',
        ...rect,
        radius: backgroundCornerRadius(rect, shape, radiusFraction),
      }
  }
}

/** Down the torn left end, then up the right end, which is the left one turned half round. */
function tapeOutline(rect: Rect, seed: number): Point[] {
  const tear = Array.from({ length: TAPE_STEPS + 1 }, (_, step) => {
    // The ends of the tear stay at the true corners, so the long edges keep their full length.
    const isCorner = step === 0 || step === TAPE_STEPS
    // Odd steps cut deep and even ones less than half as far, which makes the zigzag. On a tape
    // 100 px wide, step 1 goes in by 1.32 to 2.2 px and step 2 by about 0.6 to 1.
    const depth = isCorner ? 0 : (step % 2 ? 1 : 0.45) * (0.6 + 0.4 * seededNoise(seed, step))
    return { inward: TAPE_NOTCH * rect.width * depth, along: (rect.height * step) / TAPE_STEPS }
  })
  const [right, bottom] = [rect.x + rect.width, rect.y + rect.height]
  return [
    ...tear.map(({ inward, along }) => ({ x: rect.x + inward, y: rect.y + along })),
    ...tear.map(({ inward, along }) => ({ x: right - inward, y: bottom - along })),
  ]
}
