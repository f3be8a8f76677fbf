/** The arithmetic of layouts: which part of a source each cell shows. Nothing here draws. */

export { areaOf, boxCentre, cheapestOf, doubledBox, largestBoxes, overlapArea } from './boxes.ts'
export {
  clearOtherCellsOfFaces,
  fillWholeSourceCells,
  placeFacesInFaceCells,
  placeOverlayFaceCell,
  spreadRemainingCells,
} from './face-placement.ts'
export { keepFacesWhole } from './keep-faces-whole.ts'
export {
  rankLayoutsForScene,
  sceneFaceCount,
  type SceneKind,
  splitRecommendedLayouts,
} from './layout-ranking.ts'
export {
  cellShots,
  type CropRegion,
  faceCellsOf,
  LAYOUT_TEMPLATES_BY_WEIGHT,
  type LayoutChoice,
  layoutChoiceOf,
  type LayoutFraming,
  type LayoutShot,
  type LayoutTemplate,
  layoutTemplateById,
  regionsOfShots,
  withRegions,
} from './layout-templates.ts'
export { personCrop } from './person-crop.ts'
export {
  centreRegionOnFace,
  moveRegion,
  type RegionCorner,
  resizeFromCorner,
} from './region-moves.ts'
export {
  cropAspectOf,
  defaultCellRegions,
  presetCellRegions,
  sourceAspectOnDisplay,
} from './region-shapes.ts'
export { stackedShots, stackedSplitsOf } from './stacked-splits.ts'
