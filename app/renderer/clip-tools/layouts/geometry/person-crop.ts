import { boxCentre } from './boxes.ts'
import type { CropRegion, LayoutShot } from './layout-templates.ts'
import { cropAspectOf, fitRegionToShot } from './region-shapes.ts'

/** Head and shoulders, in heights of the face. */
const CROP_HEIGHT = 2.6
/** How far down the crop the centre of the face lies. */
const FACE_LEVEL = 0.4

/** The width at which a crop about the face reaches halfway to its nearest neighbour. */
function neighbourLimit(face: CropRegion, others: readonly CropRegion[]): number {
  const centre = boxCentre(face).x
  const limits = others.map((other) => {
    const side = boxCentre(other).x - centre
    if (side > 0) return face.x + face.width + other.x - 2 * centre
    return side < 0 ? 2 * centre - (other.x + other.width + face.x) : Infinity
  })
  return Math.min(...limits)
}

export function personCrop(
  face: CropRegion,
  shot: LayoutShot,
  sourceAspect: number,
  others: readonly CropRegion[] = [],
): CropRegion {
  const ratio = cropAspectOf(shot, sourceAspect)
  const wanted = Math.min(CROP_HEIGHT * face.height, 1, 1 / ratio) * ratio
  const limit = neighbourLimit(face, others)
  const width = wanted > limit ? Math.max(limit, face.width) : wanted
  const height = width / ratio
  const centre = boxCentre(face)
  const crop = { x: centre.x - width / 2, y: centre.y - FACE_LEVEL * height, width, height }
  return fitRegionToShot(crop, shot, sourceAspect)
}
