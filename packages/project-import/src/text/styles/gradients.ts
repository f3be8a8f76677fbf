import { normalizeTextColor } from '@kavrix/engine/catalogue'

import { listOf, recordOrEmpty, type SavedRecord } from '../../saved-values.ts'

/** The gradient of a text whose fill is a list of colours. */
export function fillGradientOf(colors: readonly unknown[], style: SavedRecord) {
  const offsets = listOf(style.fillGradientStops)
  const stops = colors.map((color, index) => ({
    color: normalizeTextColor(color),
    offset:
      offsets.length === colors.length ? offsets[index] : index / Math.max(1, colors.length - 1),
  }))
  if (style.fillGradientShape === 'radial') {
    return { gradient: 'radial', focus: style.fillGradientFocus ?? [0.5, 0.5], stops }
  }
  const angle = style.fillGradientAngle ?? (style.fillGradientType === 1 ? 90 : 180)
  return { gradient: 'linear', angle, stops }
}

/** The paint of a box or a drawn shape: its gradient, else its colour, else none. */
export function backgroundPaintOf(gradient: unknown, color: unknown) {
  if (!gradient) return color ? normalizeTextColor(color) : undefined
  const { angle, stops } = recordOrEmpty(gradient)
  return { gradient: 'linear', angle, stops: listOf(stops).map(withReadColor) }
}

export function withReadColor(stored: unknown): SavedRecord {
  const record = recordOrEmpty(stored)
  return { ...record, color: normalizeTextColor(record.color) }
}
