/** The editing surface over the preview. */

export { CanvasStage, type CanvasStageProps } from './canvas-stage.tsx'
export type { ProcessingMark } from './canvas-surface.tsx'
export {
  anchorCanvasBoxes,
  type CanvasBox,
  canvasBoxesAt,
  itemsInCell,
  layoutCellTransform,
  type RotatedBox,
} from './geometry/index.ts'
export { usePlayheadTime } from './interaction/index.ts'
export { textEditingSelection } from './text-editor/index.ts'
export { useOutsideDeselect } from './use-outside-deselect.ts'
export { clipAssetId, pictureSizeOf, PreviewViewCanvas, singleClipProject } from './views/index.ts'
