/** Built texts between frames, and their way into a texture. */

export {
  cachedTextLayout,
  cachedTextSprite,
  disposeTextLayouts,
  getTextLayoutCache,
  layoutGeneration,
  type LayoutOwner,
  moveTextLayouts,
  passOf,
} from './layout-cache.ts'
export { destroyTextLayout, type TextBounds, type TextLayout } from './text-layout.ts'
export { blurMarginOf, TextRaster, type TextRasterPlan } from './text-raster.ts'
