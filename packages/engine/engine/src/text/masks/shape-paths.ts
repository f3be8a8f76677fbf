/*
 * Holds the outline of each mask shape as a function that adds a path around (0, 0) to a
 * `Graphics`. Most shapes are lists of steps in units of the box, which `trace` scales and draws;
 * those that need arcs or real distances draw themselves. Fill and line style are left to the
 * caller, which has to set them before it calls an entry of `SHAPE_PATHS`. The y axis points down
 * throughout.
 */
import type { ClipMask } from '@kavrix/editor-document'

import type { Graphics } from '../../scene-graph/index.ts'

/**
 * A glyph has no path here, as it is drawn from a font.
 */
export type ShapeName = Exclude<ClipMask['shape'], 'glyph'>

/** The box around (0, 0): half its width and height, and the smaller of the two. */
export type ShapeBox = {
  hw: number
  hh: number
  r: number
  cornerRadius: number
  starPoints: number
  starInnerRadius: number
}

type ShapePath = (path: Graphics, box: ShapeBox) => void
type Point = readonly [x: number, y: number]
/** A line to a point, or a cubic curve through two controls to a point. */
type Step = Point | readonly [number, number, number, number, number, number]

const UP = -Math.PI / 2
const TURN = 2 * Math.PI

/**
 * The first step must be a point, since it becomes the start of the path. Without `scaleY` both
 * axes are scaled alike.
 */
function trace(
  path: Graphics,
  [start, ...steps]: readonly Step[],
  scaleX = 1,
  scaleY = scaleX,
): void {
  // Coordinates alternate, so even places are x and odd ones y, in points and curves alike.
  const scaled = (step: Step) => step.map((value, index) => value * (index % 2 ? scaleY : scaleX))
  path.moveTo(...(scaled(start!) as [number, number]))
  for (const step of steps) {
    if (step.length === 2) path.lineTo(...(scaled(step) as [number, number]))
    else path.bezierCurveTo(...(scaled(step) as Parameters<Graphics['bezierCurveTo']>))
  }
  path.closePath()
}

/** In halves of the box's width and height. */
const stretched =
  (...steps: Step[]): ShapePath =>
  (path, { hw, hh }) =>
    trace(path, steps, hw, hh)
/** In halves of the box's shorter side. */
const round =
  (...steps: Step[]): ShapePath =>
  (path, { r }) =>
    trace(path, steps, r)

const pointAt = (angle: number, radius: number): Point => [
  Math.cos(angle) * radius,
  Math.sin(angle) * radius,
]

/**
 * Tips at radius 1 alternate with notches at `inner`, beginning with a tip at the top. With five
 * points a notch follows each tip after 36 degrees.
 */
const starPoints = (count: number, inner: number): Point[] =>
  Array.from({ length: 2 * count }, (_, k) =>
    pointAt(UP + (k * Math.PI) / count, k % 2 ? inner : 1),
  )

/**
 * The first corner is at the top, so a triangle has its corners at -90, 30 and 150 degrees.
 */
const polygon = (sides: number): ShapePath =>
  round(...Array.from({ length: sides }, (_, k) => pointAt(UP + (k * TURN) / sides, 1)))

/** One side of a petal that points along x, from its foot to its tip. */
const PETAL_SIDE: Point[] = [
  [0, 0.4],
  [0.5, 0.4],
  [1, 0.12],
  [1, 0],
]

/** The controls of what is left of a curve from a share of its way on. */
function curveFrom(controls: Point[], share: number): Point[] {
  if (controls.length === 1) return controls
  // De Casteljau's construction: each round moves every control towards the next by the share,
  // until one point is left, which lies on the curve. For the petal side and a share of 0.5 that
  // point is (0.6875, 0.245).
  const between = controls.slice(1).map(([x, y], index): Point => {
    const [fromX, fromY] = controls[index]!
    return [fromX + (x - fromX) * share, fromY + (y - fromY) * share]
  })
  // The last control of each round belongs to the remaining piece, so four controls give four
  // again, beginning at the new start.
  return [...curveFrom(between, share), controls.at(-1)!]
}

/** Petals overlap, and a path that crosses itself fills wrongly: only their free ends are traced. */
function flower(petals: number): ShapePath {
  // Halves the interval until it finds where the side of a petal leaves its neighbour, which is on
  // the line halfway between the two, at an angle of PI / petals. With six petals that is 30
  // degrees; the middle of the curve lies at about 20, so the first round moves `free` to 0.5.
  // Twenty rounds reach the limit.
  let [hidden, free] = [0, 1]
  while (free - hidden > 1e-6) {
    const share = (hidden + free) / 2
    const [x, y] = curveFrom(PETAL_SIDE, share)[0]!
    if (Math.atan2(y, x) > Math.PI / petals) hidden = share
    else free = share
  }
  const [notch, low, high, tip] = curveFrom(PETAL_SIDE, free) as [Point, Point, Point, Point]
  const steps = Array.from({ length: petals }, (_, petal): Step[] => {
    const [cos, sin] = pointAt(UP + (petal * TURN) / petals, 1)
    // Turns a point to the petal's direction; a side of -1 mirrors it across the petal's axis
    // first.
    const at = ([x, y]: Point, side: number): Point => [
      x * cos - y * side * sin,
      x * sin + y * side * cos,
    ]
    // Each petal runs from its notch out to the tip and back along the other side. It ends at the
    // notch where the next one begins, so only the first petal has to give its starting point.
    return [
      ...(petal === 0 ? [at(notch, -1)] : []),
      [...at(low, -1), ...at(high, -1), ...at(tip, 0)],
      [...at(high, 1), ...at(low, 1), ...at(notch, 1)],
    ]
  })
  return round(...steps.flat())
}

/**
 * Points to the right: the head fills the right half of the box and the shaft the left half.
 */
const ARROW: Point[] = [
  [1, 0],
  [0, -1],
  [0, -0.4],
  [-1, -0.4],
  [-1, 0.4],
  [0, 0.4],
  [0, 1],
]

const arrow =
  (turn: (x: number, y: number) => Point): ShapePath =>
  (path, { hw, hh }) =>
    trace(
      path,
      ARROW.map(([x, y]) => turn(x * hw, y * hh)),
    )

const cross = stretched(
  [-0.35, -1],
  [0.35, -1],
  [0.35, -0.35],
  [1, -0.35],
  [1, 0.35],
  [0.35, 0.35],
  [0.35, 1],
  [-0.35, 1],
  [-0.35, 0.35],
  [-1, 0.35],
  [-1, -0.35],
  [-0.35, -0.35],
)

/**
 * One full sine wave in nine points from left to right. The wave shape uses it twice, the lower
 * edge reversed, so that the outline runs round without crossing itself.
 */
const waveEdge = (y: number): Point[] =>
  Array.from({ length: 9 }, (_, k) => [k / 4 - 1, y + 0.3 * Math.sin((k / 8) * TURN)])

const drop: ShapePath = (path, { hw, hh }) => {
  // The round part is a half circle below its centre at 0.25 * hh, and the two mirrored curves
  // meet its ends. In a box with halves of 100 the radius is 70 and the lowest point is at 95.
  const radius = 0.7 * hw
  path.moveTo(0, -hh)
  path.bezierCurveTo(0.1 * hw, -0.5 * hh, radius, 0, radius, 0.25 * hh)
  path.arc(0, 0.25 * hh, radius, 0, Math.PI)
  path.bezierCurveTo(-radius, 0, -0.1 * hw, -0.5 * hh, 0, -hh)
  path.closePath()
}

/** The inner circle reaches beyond the outer one: two arcs between the points where they cross. */
const crescent: ShapePath = (path, { r }) => {
  const [x, y, inner] = [0.35, -0.1, 0.75]
  const distance = Math.hypot(x, y)
  const towards = Math.atan2(y, x)
  // Both gaps come from the law of cosines and are angles between the line through the two centres
  // and a crossing point, seen from the outer and the inner centre. Here they are about 38 and 56
  // degrees. The circles have to cross, or `acos` gives NaN.
  const outerGap = Math.acos((1 + distance ** 2 - inner ** 2) / (2 * distance))
  const innerGap = Math.acos((1 - distance ** 2 - inner ** 2) / (2 * distance * inner))
  path.moveTo(...pointAt(towards + outerGap, r))
  path.arc(0, 0, r, towards + outerGap, towards + TURN - outerGap)
  // Runs backwards, along the part of the inner circle that lies within the outer one, to the
  // point where the path began.
  path.arc(x * r, y * r, inner * r, towards + TURN - innerGap, towards + innerGap, true)
  path.closePath()
}

const speechBubble: ShapePath = (path, { hw, hh, cornerRadius }) => {
  // The body takes 0.7 of the height to either side of the middle, which leaves the rest at the
  // bottom for the tail.
  const body = 0.7 * hh
  // The limits keep straight edges between the corners, and room for the tail. With hw 100 and hh
  // 50 a radius of 16 becomes 0.3 * 35 = 10.5.
  const corner = Math.min(cornerRadius, 0.3 * hw, 0.3 * body)
  path.moveTo(-hw + corner, -body)
  path.lineTo(hw - corner, -body).quadraticCurveTo(hw, -body, hw, -body + corner)
  path.lineTo(hw, body - corner).quadraticCurveTo(hw, body, hw - corner, body)
  // The tail leans left: its foot reaches from 0.1 to -0.1 of the half width, and its tip is at
  // -0.2.
  path
    .lineTo(0.1 * hw, body)
    .lineTo(-0.2 * hw, hh)
    .lineTo(-0.1 * hw, body)
  path.lineTo(-hw + corner, body).quadraticCurveTo(-hw, body, -hw, body - corner)
  path.lineTo(-hw, -body + corner).quadraticCurveTo(-hw, -body, -hw + corner, -body)
  path.closePath()
}

const arrowCurved: ShapePath = (path, { hw, hh }) => {
  // Dividing by `hw` cancels the later scaling across, so the shaft is 0.22 * hh thick however
  // wide the box is. With hw 100 and hh 50 it is 0.11, which is drawn as 11.
  const shaft = (0.22 * hh) / hw
  const [left, right] = [-0.3 + shaft, 0.3 - shaft]
  const steps: Step[] = [
    [-0.3, 1],
    [-0.3, -0.1],
    [-0.3, -0.8, 0.3, -0.8, 0.3, -0.1],
    [1, -0.1],
    [0.3 - shaft / 2, 0.15],
    [right, -0.1],
    [right, -0.55, left, -0.55, left, -0.1],
    [left, 1],
  ]
  trace(path, steps, hw, hh)
}

/**
 * The record type demands an entry for each shape name, and `drawShapePath` finds a shape by its
 * key here.
 */
export const SHAPE_PATHS: Record<ShapeName, ShapePath> = {
  circle: (path, { r }) => path.drawCircle(0, 0, r),
  // Flattened to 0.65 of the height, so that it differs from the circle in a square box too.
  ellipse: (path, { hw, hh }) => path.drawEllipse(0, 0, hw, 0.65 * hh),
  // Built anew for each drawing, because the number of points and the inner radius come with the
  // box.
  star: (path, box) => trace(path, starPoints(box.starPoints, box.starInnerRadius), box.hw),
  triangle: polygon(3),
  pentagon: polygon(5),
  hexagon: polygon(6),
  octagon: polygon(8),
  diamond: stretched([0, -1], [1, 0], [0, 1], [-1, 0]),
  heart: stretched([0, 1], [-1.2, 0, -0.8, -0.9, 0, -0.4], [0.8, -0.9, 1.2, 0, 0, 1]),
  cross,
  plus: cross,
  arrow: arrow((x, y) => [x, y]),
  arrowLeft: arrow((x, y) => [-x, -y]),
  arrowDown: arrow((x, y) => [-y, x]),
  arrowUp: arrow((x, y) => [y, -x]),
  arrowCurved,
  arrowDouble: stretched(
    [1, 0],
    [0.7, -1],
    [0.7, -0.25],
    [-0.7, -0.25],
    [-0.7, -1],
    [-1, 0],
    [-0.7, 1],
    [-0.7, 0.25],
    [0.7, 0.25],
    [0.7, 1],
  ),
  arrowThin: stretched(
    [1, 0],
    [0.3, -1],
    [0.3, -0.15],
    [-1, -0.15],
    [-1, 0.15],
    [0.3, 0.15],
    [0.3, 1],
  ),
  chevron: stretched([-1, -1], [0.5, 0], [-1, 1], [-0.5, 1], [1, 0], [-0.5, -1]),
  cloud: round(
    [-0.6, 0.3],
    [-1, 0.3, -1, -0.1, -0.6, -0.2],
    [-0.7, -0.7, -0.2, -0.8, 0, -0.5],
    [0.2, -0.8, 0.7, -0.7, 0.6, -0.2],
    [1, -0.1, 1, 0.3, 0.6, 0.3],
  ),
  cloud2: round(
    [-0.5, 0.4],
    [-1, 0.4, -1.05, -0.05, -0.55, -0.15],
    [-0.6, -0.6, -0.25, -0.75, 0, -0.55],
    [0.25, -0.85, 0.65, -0.6, 0.65, -0.2],
    [1.05, -0.1, 1.05, 0.4, 0.5, 0.4],
  ),
  cloud3: round(
    [-0.8, 0.2],
    [-1.1, 0.2, -1, -0.2, -0.6, -0.15],
    [-0.5, -0.5, -0.15, -0.6, 0.1, -0.4],
    [0.35, -0.65, 0.7, -0.45, 0.7, -0.1],
    [1.1, -0.05, 1.1, 0.2, 0.8, 0.2],
  ),
  flower: flower(8),
  flower2: flower(6),
  flower3: flower(5),
  burst: round(...starPoints(12, 0.75)),
  badge: round(...starPoints(8, 0.85)),
  explosion: round(...starPoints(16, 0.6)),
  shield: stretched(
    [0, -1],
    [1, -0.5],
    [1, 0.1],
    [1, 0.6, 0.3, 0.9, 0, 1],
    [-0.3, 0.9, -1, 0.6, -1, 0.1],
    [-1, -0.5],
  ),
  drop,
  crescent,
  speechBubble,
  ribbon: stretched([-1, -1], [1, -1], [0.85, 0], [1, 1], [-1, 1], [-0.85, 0]),
  wave: stretched(...waveEdge(-1), ...waveEdge(1).toReversed()),
}
