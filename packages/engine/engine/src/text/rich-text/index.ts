export { alignOffset } from './layout/line-flow.ts'
export { firstLineBaselineOf } from './layout/run-metrics.ts'
export { clearRichTextMeasureCaches } from './metrics/em-extents.ts'
export { segmentGraphemes, transformCase } from './metrics/graphemes.ts'
export { measureText, textWidthOf } from './metrics/text-metrics.ts'
export type { AnchoredFragments, FragmentAnchor } from './object/background-fragments.ts'
export {
  RichTextObject,
  type RichTextObjectOptions,
  type TextRenderMode,
} from './object/rich-text-object.ts'
export { applyUnitPose, type PlacedUnit, resetUnitPoses, textUnitsOf } from './poses/posed-units.ts'
export { applyUnitPoseOffset } from './poses/unit-pose.ts'
export {
  OpacityStopsTextStyle,
  RichTextStyle,
  type RichTextStyleOptions,
  withOpacityStops,
} from './style/rich-text-style.ts'
export type { StyleRun } from './style/style-runs.ts'
export { textTrace } from './text-trace.ts'
export { buildGlyphColumns, glyphLayerOf, layoutGlyphColumns } from './units/glyph-columns.ts'
export { shadowStrengthOf, stackShadowPasses } from './units/stacked-passes.ts'
export { piecesOf, TextPiece } from './units/text-piece.ts'
export { type TextUnit, UnitGroup } from './units/text-unit.ts'
export { canvasPaddingOf, metricBoundsOf, metricBoxOf } from './units/unit-boxes.ts'
