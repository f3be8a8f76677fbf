import {
  type FramingLayout,
  framingLayouts,
  LAYOUT_CANVAS,
  type LayoutRectangle,
} from '../../../editor/framing/layouts/index.ts'

/** A rectangle in fractions of a frame, by its top left corner. */
export type CropRegion = { x: number; y: number; width: number; height: number }

export type LayoutShot = {
  id: string
  /** On the vertical canvas. */
  destination: CropRegion
  /** The part of a 16:9 source that a camera scene starts from. */
  presetRegion?: CropRegion
  showsFace?: boolean
}

export type LayoutTemplate = {
  id: string
  backgroundBlur?: { radius: number }
  /** The shots are rows of full width, whose boundaries can move. */
  stacked?: boolean
  /** In drawing order. */
  shots: readonly LayoutShot[]
}

export type LayoutFraming = {
  layoutId: string
  /** The part of the source that each cell shows. */
  regions: Readonly<Record<string, CropRegion>>
  /** The moved boundaries of a stacked layout, in fractions of the canvas's height. */
  splits?: readonly number[]
}

/** A framing as a choice of the person, without moved boundaries. */
export type LayoutChoice = {
  layoutId: string
  cellRegions: { cellId: string; sourceCropRegion: CropRegion }[]
}

function regionOf([x, y, width, height]: LayoutRectangle, across = 1, down = 1): CropRegion {
  return { x: x / across, y: y / down, width: width / across, height: height / down }
}

function templateOf({ id, backgroundBlur, stacked, shots }: FramingLayout): LayoutTemplate {
  return {
    id,
    backgroundBlur: backgroundBlur === undefined ? undefined : { radius: backgroundBlur },
    stacked,
    shots: shots.map(({ id, box, region, showsFace }) => ({
      id,
      destination: regionOf(box, LAYOUT_CANVAS.width, LAYOUT_CANVAS.height),
      presetRegion: region && regionOf(region),
      showsFace,
    })),
  }
}

/** The editor's layouts in fractions, in the order in which they are offered. */
export const LAYOUT_TEMPLATES_BY_WEIGHT: readonly LayoutTemplate[] = framingLayouts.map(templateOf)

export function layoutTemplateById(id: string | undefined): LayoutTemplate | undefined {
  return LAYOUT_TEMPLATES_BY_WEIGHT.find((template) => template.id === id)
}

/** An unknown layout has none. */
export function cellShots(layoutId: string): readonly LayoutShot[] {
  return layoutTemplateById(layoutId)?.shots ?? []
}

/** In the order in which faces are given to them. */
export function faceCellsOf(layoutId: string): LayoutShot[] {
  return cellShots(layoutId).filter(({ showsFace }) => showsFace)
}

export function layoutCellCounts(layoutId: string): { cells: number; faceCells: number } {
  return { cells: cellShots(layoutId).length, faceCells: faceCellsOf(layoutId).length }
}

export function regionsOfShots(
  shots: readonly LayoutShot[],
  regionFor: (shot: LayoutShot, index: number) => CropRegion,
): LayoutFraming['regions'] {
  return Object.fromEntries(shots.map((shot, index) => [shot.id, regionFor(shot, index)]))
}

export function withRegions(
  framing: LayoutFraming,
  regions: LayoutFraming['regions'],
): LayoutFraming {
  return { ...framing, regions: { ...framing.regions, ...regions } }
}

export function layoutChoiceOf({ layoutId, regions }: LayoutFraming): LayoutChoice {
  const cellRegions = Object.entries(regions).map(([cellId, sourceCropRegion]) => ({
    cellId,
    sourceCropRegion,
  }))
  return { layoutId, cellRegions }
}
