import { boxCentre, cheapestOf, clamp, doubledBox, largestBoxes, overlapArea } from './boxes.ts'
import {
  cellShots,
  type CropRegion,
  faceCellsOf,
  type LayoutFraming,
  type LayoutShot,
  layoutTemplateById,
  regionsOfShots,
  withRegions,
} from './layout-templates.ts'
import { personCrop } from './person-crop.ts'
import { moveRegion } from './region-moves.ts'
import { fitRegionsToShots, regionInside, wholeSourceRegion } from './region-shapes.ts'

const WHOLE_SOURCE_SHARE = 0.99

/** The largest faces go into the face cells from left to right. */
export function placeFacesInFaceCells(
  framing: LayoutFraming,
  faces: readonly CropRegion[],
  sourceAspect: number,
): LayoutFraming {
  const cells = faceCellsOf(framing.layoutId).slice(0, faces.length)
  const placed = largestBoxes(faces, cells.length)
  return withRegions(
    framing,
    regionsOfShots(cells, (shot, index) => personCrop(placed[index]!, shot, sourceAspect)),
  )
}

/** Nothing where a cut of the shot's shape would lose part of the face. */
function overlayFaceRegion(
  overlay: CropRegion,
  face: CropRegion,
  shot: LayoutShot,
  sourceAspect: number,
): CropRegion | undefined {
  const { width, height } = regionInside(overlay, shot, sourceAspect)
  const centre = boxCentre(face)
  const x = clamp(centre.x - width / 2, overlay.x, overlay.x + overlay.width - width)
  const y = clamp(centre.y - height / 2, overlay.y, overlay.y + overlay.height - height)
  const holdsFace =
    face.x >= x &&
    face.y >= y &&
    face.x + face.width <= x + width &&
    face.y + face.height <= y + height
  return holdsFace ? { x, y, width, height } : undefined
}

/** The first face cell shows the corner camera and nothing around it. */
export function placeOverlayFaceCell(
  framing: LayoutFraming,
  { faces: [face], overlay }: { faces: readonly CropRegion[]; overlay?: CropRegion },
  sourceAspect: number,
): LayoutFraming {
  const [shot] = faceCellsOf(framing.layoutId)
  const region = shot && face && overlay && overlayFaceRegion(overlay, face, shot, sourceAspect)
  return region ? withRegions(framing, { [shot.id]: region }) : framing
}

function slideClearOfFaces(region: CropRegion, faces: readonly CropRegion[]): CropRegion {
  const places = [0.5 - boxCentre(region).x, 0, -1, 1].map((dx) => moveRegion(region, dx, 0))
  return cheapestOf(places, (place) =>
    faces.reduce((sum, face) => sum + overlapArea(place, doubledBox(face)), 0),
  )!
}

/** A person who has a face cell is not shown a second time in the others. */
export function clearOtherCellsOfFaces(
  framing: LayoutFraming,
  faces: readonly CropRegion[],
): LayoutFraming {
  const { layoutId, regions } = framing
  if (faces.length === 0 || faceCellsOf(layoutId).length === 0) return framing
  const others = cellShots(layoutId).filter(({ id, showsFace }) => !showsFace && regions[id])
  return withRegions(
    framing,
    regionsOfShots(others, ({ id }) => slideClearOfFaces(regions[id]!, faces)),
  )
}

/** The cells that have the source's own shape. Rows have none, since their height can change. */
function wholeSourceCellsOf(layoutId: string, sourceAspect: number): LayoutShot[] {
  if (layoutTemplateById(layoutId)?.stacked) return []
  return cellShots(layoutId).filter((shot) => {
    const { width, height } = wholeSourceRegion(shot, sourceAspect)
    return Math.min(width, height) >= WHOLE_SOURCE_SHARE
  })
}

export function fillWholeSourceCells(framing: LayoutFraming, sourceAspect: number): LayoutFraming {
  const cells = wholeSourceCellsOf(framing.layoutId, sourceAspect)
  return withRegions(
    framing,
    regionsOfShots(cells, (shot) => wholeSourceRegion(shot, sourceAspect)),
  )
}

/** The cells that show neither one of so many faces nor the whole picture. */
function remainingCellsOf(layoutId: string, faceCount: number, sourceAspect: number): LayoutShot[] {
  const taken = [
    ...faceCellsOf(layoutId).slice(0, faceCount),
    ...wholeSourceCellsOf(layoutId, sourceAspect),
  ]
  return cellShots(layoutId).filter((shot) => !taken.includes(shot))
}

/** Several cells without a subject would all show the middle of the picture. */
export function spreadRemainingCells(
  framing: LayoutFraming,
  faceCount: number,
  sourceAspect: number,
): LayoutFraming {
  const cells = remainingCellsOf(framing.layoutId, faceCount, sourceAspect)
  return cells.length < 2 ? framing : withRegions(framing, fitRegionsToShots(cells, sourceAspect))
}
