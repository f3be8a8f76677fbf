/** Where things are drawn on the canvas, and the edits that move them there. */

export {
  type BoxChange,
  type BoxTarget,
  layoutCellTransform,
  moveCanvasBoxes,
  scaleCanvasBoxes,
  setTextBox,
} from './box-edits.ts'
export { type CanvasBox, canvasBoxesAt, itemsInCell, type OpenedMediaMap } from './canvas-boxes.ts'
export {
  boundsOf,
  boxCorner,
  type BoxPlace,
  boxToLocal,
  hitTestBoxes,
  type Point,
  type RotatedBox,
  turned,
  unionBounds,
} from './rotated-box.ts'
export { boxStyleOf, type ClientPoint, projectPointOf } from './screen-box.ts'
export { canvasGuideLines, type GuideLines, type Snap, snapToGuides } from './snap-guides.ts'
