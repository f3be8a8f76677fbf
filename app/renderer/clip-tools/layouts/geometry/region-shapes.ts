import { areaOf, boxCentre, clamp, WHOLE_FRAME } from './boxes.ts'
import {
  cellShots,
  type CropRegion,
  type LayoutFraming,
  type LayoutShot,
  regionsOfShots,
} from './layout-templates.ts'

const CANVAS_ASPECT = 9 / 16
const MINIMUM_REGION_WIDTH = 0.08

/** Width over height, in fractions of the source, of a region that fills the shot unstretched. */
export function cropAspectOf({ destination }: LayoutShot, sourceAspect: number): number {
  return ((destination.width / destination.height) * CANVAS_ASPECT) / sourceAspect
}

/**
 * Regions are computed for a 9:16 canvas. A display of another shape stretches every cell alike,
 * which comes to the same as a source of this aspect.
 */
export function sourceAspectOnDisplay(sourceAspect: number, displayAspect: number): number {
  return sourceAspect * (CANVAS_ASPECT / displayAspect)
}

export function sizeRegion(wanted: number, ratio: number): Pick<CropRegion, 'width' | 'height'> {
  const width = clamp(wanted, MINIMUM_REGION_WIDTH, 1)
  return width / ratio > 1 ? { width: ratio, height: 1 } : { width, height: width / ratio }
}

/** Keeps the region's width and centre as far as the frame allows. */
export function fitRegionToShot(
  region: CropRegion,
  shot: LayoutShot,
  sourceAspect: number,
): CropRegion {
  const { width, height } = sizeRegion(region.width, cropAspectOf(shot, sourceAspect))
  const centre = boxCentre(region)
  return {
    x: clamp(centre.x - width / 2, 0, 1 - width),
    y: clamp(centre.y - height / 2, 0, 1 - height),
    width,
    height,
  }
}

export function wholeSourceRegion(shot: LayoutShot, sourceAspect: number): CropRegion {
  return fitRegionToShot(WHOLE_FRAME, shot, sourceAspect)
}

export function defaultCellRegions(layoutId: string, sourceAspect: number): LayoutFraming {
  const regionFor = (shot: LayoutShot) => wholeSourceRegion(shot, sourceAspect)
  return { layoutId, regions: regionsOfShots(cellShots(layoutId), regionFor) }
}

export function presetCellRegions(layoutId: string, sourceAspect: number): LayoutFraming {
  const regionFor = (shot: LayoutShot) =>
    fitRegionToShot(shot.presetRegion ?? WHOLE_FRAME, shot, sourceAspect)
  return { layoutId, regions: regionsOfShots(cellShots(layoutId), regionFor) }
}

/** The largest region of the shot's shape in the middle of a rectangle. */
export function regionInside(
  rectangle: CropRegion,
  shot: LayoutShot,
  sourceAspect: number,
): CropRegion {
  const ratio = cropAspectOf(shot, sourceAspect)
  const width = Math.min(rectangle.width, rectangle.height * ratio)
  const height = width / ratio
  return {
    x: rectangle.x + (rectangle.width - width) / 2,
    y: rectangle.y + (rectangle.height - height) / 2,
    width,
    height,
  }
}

/** Shares the source out in columns or in rows, whichever shows more of it. */
export function fitRegionsToShots(
  shots: readonly LayoutShot[],
  sourceAspect: number,
): LayoutFraming['regions'] {
  const ordered = shots.toSorted(({ destination: a }, { destination: b }) => a.y - b.y || a.x - b.x)
  const count = ordered.length
  const planOf = (partAt: (start: number) => CropRegion) =>
    regionsOfShots(ordered, (shot, index) =>
      regionInside(partAt(index / count), shot, sourceAspect),
    )
  const shownBy = (plan: LayoutFraming['regions']) =>
    Object.values(plan).reduce((sum, region) => sum + areaOf(region), 0)

  const columns = planOf((x) => ({ ...WHOLE_FRAME, x, width: 1 / count }))
  const rows = planOf((y) => ({ ...WHOLE_FRAME, y, height: 1 / count }))
  return shownBy(columns) >= shownBy(rows) ? columns : rows
}
