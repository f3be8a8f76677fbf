/*
 * Bakes colour adjustments into a lookup table of RGBA bytes. channelCurvesOf computes 64 values
 * per channel, and colourAdjustmentTable combines them for each texel and applies saturation,
 * which needs all three channels at once. Values run from 0 to 1 until they are written as bytes.
 */
import type { ColorAdjustments } from '@kavrix/editor-document'

/** A colour cube of 64 levels as 8 x 8 tiles: blue picks the tile, red the column, green the row. */
export const TABLE_SIDE = 512
const LEVELS = 64
const TILES = TABLE_SIDE / LEVELS

const clamp = (value: number): number => Math.min(1, Math.max(0, value))

const luminanceOf = (red: number, green: number, blue: number): number =>
  0.2126 * red + 0.7152 * green + 0.0722 * blue

/**
 * The sRGB decoding curve, with toEncoded as its inverse; gains and exposure multiply light, so
 * they need linear values.
 */
const toLinear = (value: number): number =>
  value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4

const toEncoded = (light: number): number =>
  light <= 0.0031308 ? light * 12.92 : 1.055 * light ** (1 / 2.4) - 0.055

/**
 * Positive contrast moves up to half way to a smoothstep curve, which leaves 0, 0.5 and 1 in
 * place; negative contrast pulls towards 0.5, so at -1 white becomes 0.75.
 */
const withContrast = (value: number, contrast: number): number =>
  contrast > 0
    ? value + (value * value * (3 - 2 * value) - value) * contrast * 0.5
    : 0.5 + (value - 0.5) * (1 + contrast * 0.5)

/** Everything but the saturation acts on each channel alone, so 64 values say it all. */
function channelCurvesOf(adjustments: ColorAdjustments): number[][] {
  const { exposure, temperature, tint, contrast, blackPoint, whitePoint } = adjustments
  const gains = [1 + temperature * 0.1, 1 - tint * 0.08, 1 - temperature * 0.1] as const
  // Dividing by the luminance of the gains keeps a grey's brightness when temperature or tint
  // changes, before clamping.
  const brightness = 2 ** exposure / luminanceOf(...gains)
  return gains.map((gain) =>
    Array.from({ length: LEVELS }, (_, level) => {
      const exposed = toEncoded(clamp(toLinear(level / (LEVELS - 1)) * gain * brightness))
      // With points 0.2 and 0.8, an exposed value of 0.333 becomes 0.222.
      return withContrast(clamp((exposed - blackPoint) / (whitePoint - blackPoint)), contrast)
    }),
  )
}

/** RGBA bytes, row after row. */
export function colourAdjustmentTable(
  adjustments: ColorAdjustments,
): Uint8ClampedArray<ArrayBuffer> {
  const { saturation } = adjustments
  const [reds, greens, blues] = channelCurvesOf(adjustments)
  // The fill sets alpha; the loop writes only the three colours.
  const bytes = new Uint8ClampedArray(TABLE_SIDE * TABLE_SIDE * 4).fill(255)
  for (let y = 0, at = 0; y < TABLE_SIDE; y += 1) {
    for (let x = 0; x < TABLE_SIDE; x += 1, at += 4) {
      const red = reds![x % LEVELS]!
      const green = greens![y % LEVELS]!
      const blue = blues![Math.floor(y / LEVELS) * TILES + Math.floor(x / LEVELS)]!
      const grey = luminanceOf(red, green, blue)
      // Colours that are saturated already gain less.
      const room = 1 - (Math.max(red, green, blue) - Math.min(red, green, blue))
      // At saturation 1 a near-grey gets a factor of about 1.6 and a pure red stays at 1; at -1
      // the factor is 0, which leaves grey.
      const factor = 1 + (saturation > 0 ? saturation * 0.6 * room * room : saturation)
      bytes[at] = Math.round((grey + (red - grey) * factor) * 255)
      bytes[at + 1] = Math.round((grey + (green - grey) * factor) * 255)
      bytes[at + 2] = Math.round((grey + (blue - grey) * factor) * 255)
    }
  }
  return bytes
}
