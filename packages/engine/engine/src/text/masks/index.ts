/** The shapes and letters that a framed clip is cut to. */

export { drawShapePath, type ShapeDrawOptions } from './draw-shape.ts'
export { renderFrameMask } from './frame-mask.ts'
export { GLYPH_MASK_FAMILY, maskGlyphChar } from './glyph-mask.ts'
