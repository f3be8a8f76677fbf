/*
 * Converts an override into the value a document would store: text, a width, a channel list or a
 * gradient. Palette references are resolved against the given slots, and CSS colours are parsed
 * into channels.
 */
import {
  type LottieColor,
  type LottieOverride,
  type PaletteSlots,
  parseCssColor,
  resolvePaletteColor,
} from '@kavrix/editor-document'

import type { LottiePropertyValue } from './lottie-property.ts'

const resolveOverrideColor = (color: LottieColor, slots: PaletteSlots = {}): string | number[] =>
  typeof color === 'object' && 'rgba' in color ? [...color.rgba] : resolvePaletteColor(color, slots)

const channelsOf = (color: LottieColor, slots: PaletteSlots, parsedLength: number): number[] => {
  const resolved = resolveOverrideColor(color, slots)
  return typeof resolved === 'string' ? parseCssColor(resolved).slice(0, parsedLength) : resolved
}

/** An override in the form that documents hold such a value in. */
export const lottieOverrideValue = (
  override: LottieOverride,
  slots: PaletteSlots = {},
): LottiePropertyValue => {
  // Only a line feed without a carriage return before it is replaced, so `\r\n` is not turned into
  // two breaks.
  if (override.kind === 'text') return override.value.replace(/(?<!\r)\n/g, '\r')
  if (override.kind === 'strokeWidth') return override.value
  const { paint } = override
  // The string test has to come first, because `in` throws on a string.
  if (typeof paint === 'string' || !('stops' in paint)) return channelsOf(paint, slots, 4)
  const { stops, opacityStops = [] } = paint
  return {
    alphaStops: opacityStops.map(({ offset }) => offset),
    alphaValues: opacityStops.map(({ alpha }) => alpha),
    colorStops: stops.map(({ offset }) => offset),
    colorValues: stops.map(({ color }) => channelsOf(color, slots, 3)),
  }
}
