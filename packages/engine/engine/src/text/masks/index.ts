/** The shapes and letters that a framed clip is cut to. */

export { renderFrameMask } from './frame-mask.ts'
export { GLYPH_MASK_FAMILY } from './glyph-mask.ts'
