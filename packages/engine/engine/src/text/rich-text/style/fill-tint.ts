import { Color } from '../../../scene-graph/index.ts'
import type { TextFill } from './rich-text-style.ts'

/** The tint that changes nothing. */
export const WHITE_TINT = 0xffffff
export const TRANSPARENT_PAINT = 'rgba(0,0,0,0)'

/**
 * To animate a colour without painting glyphs again, "neutralize" paints them white and colours
 * them by their tint. "stamp" only records that tint, for a layer that lies under the white one.
 */
export type FillTintMode = 'off' | 'neutralize' | 'stamp'

export type TintedFill = { fill: TextFill; tint: number; baseTint?: number }

export function tintedFillOf(fill: TextFill, mode: FillTintMode): TintedFill {
  if (mode === 'off' || typeof fill === 'object') return { fill, tint: WHITE_TINT }
  const colour = new Color(fill)
  const baseTint = colour.toNumber()
  if (mode === 'stamp') return { fill, tint: WHITE_TINT, baseTint }
  // A tint has no alpha, so the white keeps it.
  return { fill: `rgba(255,255,255,${colour.alpha})`, tint: baseTint, baseTint }
}

export function decorationColorOf(fill: TextFill): string | number {
  if (Array.isArray(fill)) return fill[0] ?? 0
  return typeof fill === 'object' ? 0 : fill
}
