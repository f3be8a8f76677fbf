/*
 * Settles the glow of a run, taking each option it leaves unset from the block; undefined means no
 * glow. A run whose glow is false has none even if the block glows.
 */
import { type GlowBlend, glowPasses } from '../../backgrounds/index.ts'
import type { RichTextStyleOptions } from './rich-text-style.ts'

export type GlowPlan = {
  color: string | number
  radiusPx: number
  passes: number
  tailAlpha: number
  blend: GlowBlend
}

export function resolveGlowPlan(
  run: RichTextStyleOptions,
  block: RichTextStyleOptions,
  fontSizePx: number,
): GlowPlan | undefined {
  if (!(run.glow ?? block.glow)) return undefined
  const radiusPx = scaleGlowRadius(run.glowRadius ?? block.glowRadius, fontSizePx)
  if (radiusPx === 0) return undefined
  return {
    color: run.glowColor ?? block.glowColor ?? '#ffffff',
    radiusPx,
    ...glowPasses(run.glowStrength ?? block.glowStrength),
    blend: run.glowBlend ?? block.glowBlend ?? 'normal',
  }
}

/**
 * Turns em into pixels, so 0.5 at a font size of 40 gives 20. A missing, negative or non-finite
 * radius gives 0, which resolveGlowPlan treats as no glow.
 */
export function scaleGlowRadius(radiusEm = 0, fontSizePx: number): number {
  return Number.isFinite(radiusEm) && radiusEm > 0 ? Math.max(0, radiusEm * fontSizePx) : 0
}
