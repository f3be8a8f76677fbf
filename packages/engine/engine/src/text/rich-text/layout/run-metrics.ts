/*
 * Resolves a run's style against the block's into the pixel metrics that both layouts place their
 * pieces by. Overrides and the font scale are applied first, the fill is then split into paint and
 * tint, and the render style made from the result is measured for pitch, height and baseline.
 */
import type { BackgroundLayer } from '../../backgrounds/index.ts'
import {
  type FontProperties,
  lineMeasureOf,
  measureText,
  textWidthOf,
} from '../metrics/text-metrics.ts'
import { decorationColorOf, type FillTintMode, tintedFillOf } from '../style/fill-tint.ts'
import {
  fontSizeOf,
  type RichTextStyle,
  type RichTextStyleOptions,
} from '../style/rich-text-style.ts'
import { type EffectOverrides, runValuesOf } from '../style/style-runs.ts'

export type RunSettings = {
  fontSizeScale?: number
  /**
   * Wins over the run's own spacing, even when it is 0.
   */
  letterSpacingEmOverride?: number
  fillTint?: FillTintMode
  effectOverrides?: EffectOverrides
}

/** One run in render pixels. */
export type RunMetrics = {
  /** What its glyphs are painted with; the layout does the letter spacing. */
  renderStyle: RichTextStyle
  ownBackground?: readonly BackgroundLayer[]
  fontSizePx: number
  letterSpacingPx: number
  /** The advance of any white-space grapheme. */
  spaceAdvance: number
  font: FontProperties
  linePitch: number
  metricHeight: number
  /**
   * The painted box is centred in the metric box: a metric height of 60, a painted height of 50
   * and a painted baseline of 40 give 45.
   */
  baselineFromMetricTop: number
  decorationColor: string | number
  tint: number
  baseTint?: number
}

export function resolveRunStyle(
  block: RichTextStyle,
  run: RichTextStyleOptions,
  settings: RunSettings,
): RunMetrics {
  const { fontSizeScale = 1, fillTint = 'off' } = settings
  const style = block.with(runValuesOf(run, settings.effectOverrides))
  // A scale of 0 or less counts as 1. This must come before the style is resolved, or the pixel
  // size would miss it.
  style.fontSize = fontSizeOf(style) * (fontSizeScale > 0 ? fontSizeScale : 1)
  const { fill, tint, baseTint } = tintedFillOf(style.fill, fillTint)
  const fontSizePx = style.resolve().fontSize
  const renderStyle = style
    .createRenderStyle()
    .with({ fill, letterSpacing: 0, wordWrap: false, lineHeight: block.lineHeight * fontSizePx })

  const { linePitch, metricHeight } = lineMeasureOf(renderStyle)
  // One sample serves the whole run, so its graphemes share a baseline whatever their own shapes.
  const painted = measureText('Ag', renderStyle)
  // The piece is centred on its metric box and then moved back by what its shadow adds.
  const paintedHeight =
    painted.height - (renderStyle.dropShadow ? renderStyle.dropShadowDistance : 0)
  // Compared by content, since equal layers may sit in different arrays.
  const hasOwnBackground = JSON.stringify(style.background) !== JSON.stringify(block.background)
  return {
    renderStyle,
    ownBackground: hasOwnBackground ? style.background : undefined,
    fontSizePx,
    letterSpacingPx: (settings.letterSpacingEmOverride ?? style.letterSpacing) * fontSizePx,
    spaceAdvance: textWidthOf(' ', renderStyle) + block.wordSpacing * fontSizePx,
    font: painted.fontProperties,
    linePitch,
    metricHeight,
    baselineFromMetricTop: (metricHeight - paintedHeight) / 2 + painted.baseline,
    decorationColor: decorationColorOf(style.fill),
    tint,
    baseTint,
  }
}
