export {
  type BackgroundGradient,
  type BackgroundLayer,
  type BackgroundPose,
  type Edges,
  GLOW_BLENDS,
  type GlowBlend,
  layerTargetOf,
  type OpacityStop,
  type Pair,
} from './background-layer.ts'
export { clampRange } from './clamp-range.ts'
export { backgroundFillId, beginBackgroundFill, radialPaint } from './drawing/background-fills.ts'
export { type BackgroundPicture, registerBackgroundPicture } from './drawing/background-pictures.ts'
export { CanvasTextureCache } from './drawing/canvas-texture-cache.ts'
export {
  type BackgroundDrawRequest,
  type BackgroundFragment,
  PictureTextBackgroundGraphics,
} from './drawing/text-background-graphics.ts'
export { backgroundLayersBounds } from './geometry/layer-bounds.ts'
export {
  boundsOfPoints,
  centreOf,
  cornersOf,
  EMPTY_RECT,
  inflateRect,
  padRect,
  type Point,
  type Rect,
  unionOfRects,
  unionRect,
} from './geometry/rectangles.ts'
export { GLOW_BLEND_MODES, glowPasses } from './glow-passes.ts'
export { normalizeBackgroundGradient, normalizeBackgroundSpec } from './normalize-background.ts'
