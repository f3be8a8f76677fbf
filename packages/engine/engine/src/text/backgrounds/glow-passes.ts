import { BLEND_MODES } from '../../scene-graph/index.ts'
import type { GlowBlend } from './background-layer.ts'
import { clampRange } from './clamp-range.ts'

const MAX_GLOW_PASSES = 6

export const GLOW_BLEND_MODES: Record<GlowBlend, BLEND_MODES> = {
  normal: BLEND_MODES.NORMAL,
  screen: BLEND_MODES.SCREEN,
  add: BLEND_MODES.ADD,
}

/** A strength is drawn as that many copies on top of each other; the last carries the fraction. */
export function glowPasses(strength = 1): { passes: number; tailAlpha: number } {
  const bounded = clampRange(strength, 0, MAX_GLOW_PASSES)
  return { passes: Math.max(1, Math.ceil(bounded)), tailAlpha: bounded % 1 || 1 }
}
