export { clearRichTextMeasureCaches } from './metrics/em-extents.ts'
export { transformCase } from './metrics/graphemes.ts'
export { measureText } from './metrics/text-metrics.ts'
export type { AnchoredFragments } from './object/background-fragments.ts'
export { RichTextObject, type RichTextObjectOptions } from './object/rich-text-object.ts'
export { applyUnitPose, resetUnitPoses, textUnitsOf } from './poses/posed-units.ts'
export {
  OpacityStopsTextStyle,
  RichTextStyle,
  type RichTextStyleOptions,
  withOpacityStops,
} from './style/rich-text-style.ts'
export { textTrace } from './text-trace.ts'
export { buildGlyphColumns, layoutGlyphColumns } from './units/glyph-columns.ts'
export { shadowStrengthOf, stackShadowPasses } from './units/stacked-passes.ts'
export { piecesOf, TextPiece } from './units/text-piece.ts'
export { type TextUnit, UnitGroup } from './units/text-unit.ts'
export { canvasPaddingOf, metricBoundsOf } from './units/unit-boxes.ts'
export { gradientShareOf } from './style/gradient-projection.ts'
