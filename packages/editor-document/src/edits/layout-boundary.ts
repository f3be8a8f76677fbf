/*
 * Moves the edge shared by two stacked cells while their outer edges stay where they are. The
 * clip's own transform and crop act as cell 0 and the cells of its layout follow from 1, so both
 * are read as one list and written back under the same numbers. A cell that has a crop gets it
 * refitted to its new box.
 */
import type { Composition, Crop, FramedClip, LayoutCell, Transform } from '../items/index.ts'
import { framedClip } from './clip-fields.ts'
import { updateClip } from './map-items.ts'

/**
 * Edges are computed from a centre and half a height, so cells that touch may differ by a rounding
 * error.
 */
const TOUCHING_WITHIN = 1e-6

/** Moves the line between two cells of a layout; the clip itself is cell 0. */
export function moveLayoutBoundary(
  project: Composition,
  clipId: string,
  upperIndex: number,
  lowerIndex: number,
  boundaryY: number,
): Composition {
  return updateClip(project, clipId, (clip) => {
    const framed = framedClip(clip)
    // The finite check matters because NaN is neither below nor above an edge and would slip
    // through the comparisons further down.
    if (!framed.layout || !Number.isFinite(boundaryY) || upperIndex === lowerIndex) {
      throw new Error('Invalid layout boundary')
    }
    const cells: LayoutCell[] = [framed, ...framed.layout.cells]
    const upper = cells[upperIndex]
    const lower = cells[lowerIndex]
    // The edges come from `y` and `height` alone, which describes a box only while it is not
    // rotated.
    if (!upper || !lower || upper.transform.rotation || lower.transform.rotation) {
      throw new Error('Layout boundary requires unrotated neighbouring cells')
    }
    const { top } = edgesOf(upper.transform)
    const { bottom } = edgesOf(lower.transform)
    const gap = edgesOf(lower.transform).top - edgesOf(upper.transform).bottom
    if (Math.abs(gap) > TOUCHING_WITHIN || boundaryY <= top || boundaryY >= bottom) {
      throw new Error('Layout boundary must remain inside neighbouring cells')
    }
    return withCells(framed, {
      [upperIndex]: reshape(upper, top, boundaryY),
      [lowerIndex]: reshape(lower, boundaryY, bottom),
    })
  })
}

type CellShape = Pick<LayoutCell, 'transform' | 'crop'>

function withCells(clip: FramedClip, shapes: Record<number, CellShape>): FramedClip {
  // The first cell of the layout takes shape 1, as 0 is the clip. Spreading a missing shape adds
  // nothing, so the other cells keep their fields.
  const cells = clip.layout!.cells.map((cell, index) => ({ ...cell, ...shapes[index + 1] }))
  return { ...clip, ...shapes[0], layout: { ...clip.layout, cells } }
}

function edgesOf({ y, height }: Transform): { top: number; bottom: number } {
  return { top: y - height / 2, bottom: y + height / 2 }
}

function reshape({ transform, crop }: LayoutCell, top: number, bottom: number): CellShape {
  // A cell from 100 to 400 gets its centre at 250 and a height of 300.
  const reshaped = { ...transform, y: (top + bottom) / 2, height: bottom - top }
  return { transform: reshaped, ...(crop && { crop: refitCrop(crop, transform, reshaped) }) }
}

/** Crops the picture for another box about the same centre, so that it keeps its proportions. */
function refitCrop({ left, top, right, bottom }: Crop, from: Transform, to: Transform): Crop {
  let width = 1 - left - right
  // Works back to the proportions of the whole source, taking the old picture as undistorted: a
  // box of 200 by 100 that shows the full width and half the height gives 2 * 0.5 / 1 = 1, a
  // square source.
  const sourceAspect = ((from.width / from.height) * (1 - top - bottom)) / width
  const heightFor = (shownWidth: number) => (shownWidth * sourceAspect * to.height) / to.width
  const centreX = left + width / 2
  const centreY = (top + 1 - bottom) / 2
  let height = heightFor(width)
  // The centre stays put, so the nearer side of the source sets the limit: a centre at 0.3 allows
  // a height of 0.6. If more is needed, the width shrinks in the same proportion.
  const tallest = 2 * Math.min(centreY, 1 - centreY)
  if (height > tallest) {
    width *= tallest / height
    height = tallest
  }
  const widest = 2 * Math.min(centreX, 1 - centreX)
  if (width > widest) {
    width = widest
    height = heightFor(width)
  }
  // Rounding may carry an edge just past the source.
  const inside = (edge: number) => Math.max(0, edge)
  return {
    left: inside(centreX - width / 2),
    top: inside(centreY - height / 2),
    right: inside(1 - centreX - width / 2),
    bottom: inside(1 - centreY - height / 2),
  }
}
