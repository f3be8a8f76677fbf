export {
  assignLayoutRects,
  canvasSizeFor,
  type Orientation,
  type Placements,
  type RecorderLayout,
  type SourceName,
} from './layouts.ts'
export { draggedRect, type Grip, gripAt, type Point } from './overlay-drag.ts'
export {
  fitAspectInside,
  type PixelRect,
  type Size,
  toPixelRect,
  toRelativeRect,
  wholeOf,
} from './rects.ts'
