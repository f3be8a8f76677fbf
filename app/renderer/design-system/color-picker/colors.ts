/** Channels are whole numbers from 0 to 255. */
export type Rgb = { r: number; g: number; b: number }

/** Hue in degrees, saturation and value as fractions. */
export type Hsv = { h: number; s: number; v: number }

/**
 * Takes exactly six digits in either case, with or without the #; anything else gives undefined.
 */
export function parseHexColor(text: string): Rgb | undefined {
  const digits = /^#?([0-9a-f]{6})$/i.exec(text)?.[1]
  if (!digits) return undefined
  const [r, g, b] = [0, 2, 4].map((start) => Number.parseInt(digits.slice(start, start + 2), 16))
  return { r: r!, g: g!, b: b! }
}

/**
 * The pattern stops after the third channel, so an alpha that follows is ignored.
 */
const RGB_FUNCTION = /rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)/

export function parsePickerColor(text: string): Rgb | undefined {
  if (text.startsWith('#')) return parseHexColor(text)
  const channels = RGB_FUNCTION.exec(text)
    ?.slice(1)
    .map((digits) => Math.min(Number(digits), 255))
  if (!channels) return undefined
  return { r: channels[0]!, g: channels[1]!, b: channels[2]! }
}

/**
 * Expects whole channels from 0 to 255. Padding turns 10 into 0A, without which the text would be
 * too short.
 */
export function toHexColor({ r, g, b }: Rgb): string {
  const digits = [r, g, b].map((channel) => channel.toString(16).padStart(2, '0')).join('')
  return `#${digits.toUpperCase()}`
}

/** Greys have no hue of their own and take the one given. */
export function rgbToHsv({ r, g, b }: Rgb, greyHue: number): Hsv {
  const [red, green, blue] = [r / 255, g / 255, b / 255]
  const v = Math.max(red, green, blue)
  const range = v - Math.min(red, green, blue)
  let h = greyHue
  // The strongest channel picks the sector around 0, 120 or 240 degrees. Adding 6 before the
  // remainder keeps the hue from going negative: 255, 0, 128 gives about 330, not -30.
  if (range > 0) {
    if (v === red) h = 60 * (((green - blue) / range + 6) % 6)
    else if (v === green) h = 60 * ((blue - red) / range + 2)
    else h = 60 * ((red - green) / range + 4)
  }
  // Black would divide 0 by 0 here.
  return { h, s: v === 0 ? 0 : range / v, v }
}

export function hsvToRgb({ h, s, v }: Hsv): Rgb {
  // The channels share one curve, shifted by n. For hue 120 at full saturation and value, green
  // has k = 5 and gets 255, while red has k = 1 and gets 0.
  const channelOf = (n: number) => {
    const k = (n + h / 60) % 6
    return Math.round(255 * (v - v * s * Math.max(0, Math.min(k, 4 - k, 1))))
  }
  return { r: channelOf(5), g: channelOf(3), b: channelOf(1) }
}
