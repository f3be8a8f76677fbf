/*
 * Holds the geometry of moving, scaling, wrapping and rotating, apart from any pointer events. A
 * gesture is made once at the press from a Grip, and then called with pointer positions in project
 * pixels; it answers with an edit to apply and the feedback to show. Steps are measured from the
 * boxes at the press and not from the step before, so the edits have to be applied to the project
 * as it stood then, or the changes would add up.
 */
import type { Composition, Tick } from '@kavrix/editor-document'

import {
  type BoxChange,
  boxCorner,
  type BoxPlace,
  type BoxTarget,
  boxToLocal,
  type CanvasBox,
  type GuideLines,
  moveCanvasBoxes,
  type OpenedMediaMap,
  type Point,
  type RotatedBox,
  scaleCanvasBoxes,
  setTextBox,
  type Snap,
  snapToGuides,
  turned,
  unionBounds,
} from '../geometry/index.ts'

/** What a gesture works on, as it stood at the press. */
export type Grip = { entries: readonly CanvasBox[]; media: OpenedMediaMap; ticks: Tick }

/** The outcome of a gesture for one position of the pointer. */
export type GestureStep = {
  change: (project: Composition) => Composition
  snap?: Snap
  /** The angle reached, in radians. */
  rotation?: number
}

export type CanvasGesture = (point: Point) => GestureStep

/**
 * Stops lie 45 degrees apart, and an angle within 3 degrees of one is pulled onto it.
 */
const rotationSnapStep = Math.PI / 4
const ROTATION_SNAP_WITHIN = (3 * Math.PI) / 180

const targetOf = ({ item, cell }: CanvasBox): BoxTarget => ({ itemId: item.id, cell })
const between = (from: Point, to: Point): Point => ({ x: to.x - from.x, y: to.y - from.y })

/** One box keeps its own rotation; several get an upright frame. */
export function frameOf(entries: readonly CanvasBox[]): RotatedBox {
  return entries.length === 1 ? entries[0]!.box : unionBounds(entries.map(({ box }) => box))
}

export function moveGesture(
  { entries }: Grip,
  from: Point,
  guides: GuideLines,
  snapDistance: number,
): CanvasGesture {
  // Upright bounds are used even for a single turned box, so the selection snaps by its outer
  // edges and moves as one piece.
  const frame = unionBounds(entries.map(({ box }) => box))
  const targets = entries.map(targetOf)
  return (point) => {
    const proposed = { x: frame.x + point.x - from.x, y: frame.y + point.y - from.y }
    const snap = snapToGuides(frame, proposed, guides, snapDistance)
    const { x, y } = between(frame, snap.centre)
    return { snap, change: (project) => moveCanvasBoxes(project, targets, x, y) }
  }
}

export function scaleGesture({ entries, media, ticks }: Grip, { u, v }: BoxPlace): CanvasGesture {
  const frame = frameOf(entries)
  // The corner opposite the handle stays where it is while the pointer pulls on the diagonal.
  const fixed = boxCorner(frame, -u, -v)
  const diagonal = between(fixed, boxCorner(frame, u, v))
  return (point) => {
    // Only the pointer's travel along the diagonal counts, which keeps the proportions. With
    // diagonal (200, 100) and reach (100, 50), along is 25000 / 50000 = 0.5.
    const reach = between(fixed, point)
    const along =
      (reach.x * diagonal.x + reach.y * diagonal.y) / (diagonal.x ** 2 + diagonal.y ** 2)
    // Keeps the factor positive when the pointer passes the fixed corner, and the shorter side at
    // one pixel or more: a side of 100 stops at 0.01. A frame already thinner than a pixel cannot
    // shrink.
    const factor = Math.max(along, 1 / Math.max(1, Math.min(frame.width, frame.height)))
    const changes = entries.map((entry): BoxChange => {
      const { x, y } = between(fixed, entry.box)
      // A single box is held by its own fixed corner. Several are placed by their centres, whose
      // distance from the shared corner grows by the same factor.
      const anchor =
        entries.length === 1
          ? { u: -u, v: -v, at: fixed }
          : { u: 0, v: 0, at: { x: fixed.x + x * factor, y: fixed.y + y * factor } }
      return { ...targetOf(entry), factor, turn: 0, anchor }
    })
    return { change: (project) => scaleCanvasBoxes(project, media, ticks, changes) }
  }
}

export function wrapGesture({ entries, media, ticks }: Grip, side: number): CanvasGesture {
  const { item, box } = entries[0]!
  // The middle of the opposite edge is held, so the box widens to one side even when it is turned.
  const anchor = { u: -side, v: 0, at: boxCorner(box, -side, 0) }
  return (point) => {
    // Multiplying by side makes the dragged edge count as 1 on either side. At u = 1.5 on the
    // right of a box 200 wide, the width is 2.5 * 200 / 2 = 250.
    const width = ((boxToLocal(box, point).u * side + 1) * box.width) / 2
    return { change: (project) => setTextBox(project, media, ticks, item.id, width, anchor) }
  }
}

export function rotateGesture({ entries, media, ticks }: Grip, from: Point): CanvasGesture {
  const frame = frameOf(entries)
  const angleOf = ({ x, y }: Point) => Math.atan2(y - frame.y, x - frame.x)
  return (point) => {
    const free = frame.rotation + angleOf(point) - angleOf(from)
    // The nearest stop for 43 degrees is 45, which is close enough to take; 40 degrees stays as it
    // is.
    const stop = Math.round(free / rotationSnapStep) * rotationSnapStep
    const rotation = Math.abs(free - stop) <= ROTATION_SNAP_WITHIN ? stop : free
    const turn = rotation - frame.rotation
    const changes = entries.map((entry): BoxChange => {
      // Centres circle the frame's centre while the boxes turn by the same angle, so the
      // arrangement holds together.
      const { x, y } = turned(between(frame, entry.box), turn)
      const anchor = { u: 0, v: 0, at: { x: frame.x + x, y: frame.y + y } }
      return { ...targetOf(entry), factor: 1, turn, anchor }
    })
    return { rotation, change: (project) => scaleCanvasBoxes(project, media, ticks, changes) }
  }
}

/** The unlocked items that an upright rectangle touches, in drawing order. */
export function idsInMarquee(boxes: readonly CanvasBox[], marquee: RotatedBox): string[] {
  // Doubling the distance between centres avoids halving the sizes. Boxes that merely share an
  // edge do not count: widths 100 and 20 with centres 60 apart give 120 < 120.
  const touched = boxes.filter(({ box, locked }) => {
    const { x, y, width, height } = unionBounds([box])
    return (
      !locked &&
      2 * Math.abs(x - marquee.x) < width + marquee.width &&
      2 * Math.abs(y - marquee.y) < height + marquee.height
    )
  })
  // An item drawn in several cells can be touched more than once, but is listed once.
  return [...new Set(touched.map(({ item }) => item.id))]
}
