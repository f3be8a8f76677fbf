import { areaOf, cheapestOf, overlapArea } from './boxes.ts'
import { type CropRegion, type LayoutFraming, withRegions } from './layout-templates.ts'
import { centreRegionOnFace, moveRegion } from './region-moves.ts'

/** The share of a face's box that may lie across an edge unnoticed. */
const SLIVER = 0.05

const shareShown = (region: CropRegion, face: CropRegion) =>
  overlapArea(region, face) / areaOf(face)
const holds = (region: CropRegion, face: CropRegion) => shareShown(region, face) >= 1 - SLIVER
const cuts = (region: CropRegion, face: CropRegion) =>
  shareShown(region, face) > SLIVER && !holds(region, face)

/** Sideways until a face is just outside or just inside, the shortest way first. */
function nudgesOf(region: CropRegion, faces: readonly CropRegion[]): CropRegion[] {
  const edgesOf = ({ x, width }: CropRegion) => [x, x + width]
  return faces
    .flatMap(edgesOf)
    .flatMap((to) => edgesOf(region).map((from) => to - from))
    .sort((a, b) => Math.abs(a) - Math.abs(b))
    .map((dx) => moveRegion(region, dx, 0))
}

/**
 * Moves each cell whose edge runs through a face, such as one in the middle between two people.
 * It keeps whoever it shows; one that shows nobody turns to a person who is missing so far.
 */
export function keepFacesWhole(
  framing: LayoutFraming,
  faces: readonly CropRegion[],
): LayoutFraming {
  return Object.entries(framing.regions).reduce((current, [cellId, region]) => {
    const own = faces.filter((face) => holds(region, face))
    const missing = faces.filter(
      (face) => !Object.values(current.regions).some((shown) => holds(shown, face)),
    )
    const subjects = own.length === 0 ? [...missing, ...faces] : []
    const starts = [region, ...subjects.map((face) => centreRegionOnFace(region, face))]
    const places = [...starts, ...starts.flatMap((start) => nudgesOf(start, faces))].filter(
      (place) => own.every((face) => holds(place, face)),
    )
    const best = cheapestOf(places, (place) => faces.filter((face) => cuts(place, face)).length)!
    return withRegions(current, { [cellId]: best })
  }, framing)
}
