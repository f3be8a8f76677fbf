/*
 * Works out how far strokes, shadows and glows reach, as the widest value over the runs laid over
 * the block's own style.
 */
import { scaleGlowRadius } from '../style/glow-plan.ts'
import { fontSizeOf, type RichTextStyle } from '../style/rich-text-style.ts'
import { type EffectOverrides, runValuesOf, type StyleRun } from '../style/style-runs.ts'

/** The widest reach of each effect over all runs, in pixels. */
export type EffectExtents = {
  strokeThicknessPx: number
  hasShadow: boolean
  shadowDistancePx: number
  shadowBlurPx: number
  glowRadiusPx: number
}

export function measureEffectExtents(
  block: RichTextStyle,
  runs: readonly StyleRun[] = [],
  overrides?: EffectOverrides,
): EffectExtents {
  const blockValues = block.serialize()
  // Without runs, one empty style stands in, so the block's own values are still measured.
  const runStyles = runs.length > 0 ? runs.map((run) => run.style) : [{}]
  const styles = runStyles.map((style) => ({ ...blockValues, ...runValuesOf(style, overrides) }))
  const shadowed = styles.filter((style) => style.dropShadow)
  const glowing = styles.filter((style) => style.glow)
  // An unset length or an empty list counts as 0, so a text without shadows gets 0 for both shadow
  // lengths. The factor brings lengths to render pixels: 4 at a render scale of 2.5 gives 10.
  const widest = (lengths: (number | undefined)[]) =>
    lengths.reduce<number>((most, length = 0) => Math.max(most, length), 0) * block.renderScale
  return {
    strokeThicknessPx: widest(styles.map((style) => style.strokeThickness)),
    hasShadow: shadowed.length > 0,
    shadowDistancePx: widest(shadowed.map((style) => style.dropShadowDistance)),
    shadowBlurPx: widest(shadowed.map((style) => style.dropShadowBlur)),
    glowRadiusPx: widest(
      glowing.map((style) => scaleGlowRadius(style.glowRadius, fontSizeOf(style))),
    ),
  }
}
