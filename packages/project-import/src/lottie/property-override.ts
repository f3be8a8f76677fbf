/*
 * Translates one Lottie property into the override that reproduces its value, picking the form by
 * the property's type. Colours, including those inside gradients, pass through one validation that
 * throws on bad channels.
 */
import { type LottieOverride, type LottiePaint, RgbaColor } from '@kavrix/editor-document'
import type { LottieGradient, LottieProperty } from '@kavrix/engine/lottie-document'

import { validated } from '../text/index.ts'

/** The override that gives an animation this value. Throws on channels that are no colour. */
export function overrideOf({ type, path, value }: LottieProperty): LottieOverride | undefined {
  // Only the colour and gradient cases use this; `stroke-width` contains the word too but sets its
  // own kind.
  const kind = type.includes('stroke') ? 'stroke' : 'fill'
  switch (type) {
    case 'text':
      return { kind: 'text', path, value: String(value) }
    case 'stroke-width':
      return { kind: 'strokeWidth', path, value: Number(value) }
    case 'fill-color':
    case 'stroke-color':
      return { kind, path, paint: colorOf(value) }
    case 'gradient-fill-color':
    case 'gradient-stroke-color':
      return { kind, path, paint: gradientOf(value as LottieGradient) }
    // Image properties have no override, and `applyLottieProperties` leaves them out.
    case 'image':
      return undefined
  }
}

function colorOf(rgba: unknown): RgbaColor {
  return validated(RgbaColor, { rgba })
}

function gradientOf({
  colorStops,
  colorValues,
  alphaStops,
  alphaValues,
}: LottieGradient): LottiePaint {
  // Offsets and values are paired by index. A missing alpha counts as 1, while a missing colour is
  // left to the validation.
  const stops = colorStops.map((offset, index) => ({ offset, color: colorOf(colorValues[index]) }))
  const opacityStops = alphaStops.map((offset, index) => ({
    offset,
    alpha: alphaValues[index] ?? 1,
  }))
  return opacityStops.length > 0 ? { stops, opacityStops } : { stops }
}
