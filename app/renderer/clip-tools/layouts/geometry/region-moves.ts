import { boxCentre, clamp } from './boxes.ts'
import type { CropRegion, LayoutShot } from './layout-templates.ts'
import { cropAspectOf, sizeRegion } from './region-shapes.ts'

export type RegionCorner = 'top-left' | 'top-right' | 'bottom-left' | 'bottom-right'

export function moveRegion(region: CropRegion, dx: number, dy: number): CropRegion {
  return {
    ...region,
    x: clamp(region.x + dx, 0, 1 - region.width),
    y: clamp(region.y + dy, 0, 1 - region.height),
  }
}

export function centreRegionOnFace(region: CropRegion, face: CropRegion): CropRegion {
  const from = boxCentre(region)
  const to = boxCentre(face)
  return moveRegion(region, to.x - from.x, to.y - from.y)
}

/** The height follows the shot's shape, and the opposite corner stays where it is. */
export function resizeFromCorner(
  region: CropRegion,
  corner: RegionCorner,
  dx: number,
  shot: LayoutShot,
  sourceAspect: number,
): CropRegion {
  const isLeft = corner.endsWith('left')
  const isTop = corner.startsWith('top')
  const right = region.x + region.width
  const bottom = region.y + region.height
  const ratio = cropAspectOf(shot, sourceAspect)
  const room = Math.min(isLeft ? right : 1 - region.x, (isTop ? bottom : 1 - region.y) * ratio)
  const size = sizeRegion(Math.min(region.width + (isLeft ? -dx : dx), room), ratio)
  const x = isLeft ? right - size.width : region.x
  const y = isTop ? bottom - size.height : region.y
  // A region below the minimum grows to it, which at an edge would leave the frame.
  return moveRegion({ x, y, ...size }, 0, 0)
}
