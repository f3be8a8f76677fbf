/**
 * Turns CSS colour texts, hexadecimal or in rgb and hsl notation, into four channel fractions from
 * 0 to 1. The same two patterns serve the yes-or-no check and the parser, so a text that passes
 * the check does not make the parser throw. Hexadecimal texts are widened to two digits per
 * channel first; the numbers of the others are brought to a scale of 0 to 255, then clamped and
 * rounded.
 */
export type Rgba = [red: number, green: number, blue: number, alpha: number]

const HEXADECIMAL = /^#(?:[0-9a-f]{3,4}|[0-9a-f]{6}|[0-9a-f]{8})$/i

// No two neighbouring parts may match the same characters: a long hostile text would otherwise be
// tried in every way it can be divided among them.
const NUMBER = String.raw`([+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?)`
const SEPARATOR = String.raw`(?:\s*,\s*|\s+)`
/**
 * Without the g flag, test and exec remember no position, so one shared pattern can serve every
 * call.
 */
const FUNCTIONAL = new RegExp(
  String.raw`^(rgb|hsl)a?\(\s*${NUMBER}(deg|%)?${SEPARATOR}${NUMBER}(%)?${SEPARATOR}${NUMBER}(%)?` +
    String.raw`\s*(?:[,/]\s*${NUMBER}(%)?\s*)?\)$`,
  'i',
)

export function isCssColor(text: string): boolean {
  return HEXADECIMAL.test(text) || FUNCTIONAL.test(text)
}

/** The channels of a colour as fractions. */
export function parseCssColor(text: string): Rgba {
  const hexadecimal = expandHexColor(text)
  if (hexadecimal) return parseHexadecimal(hexadecimal)
  const match = FUNCTIONAL.exec(text)
  if (!match) throw new Error(`Invalid CSS color: ${text}`)
  const [, name, first, firstUnit, second, secondUnit, third, thirdUnit, alpha, alphaUnit] = match
  const values = [Number(first), Number(second), Number(third)] as const
  const channels =
    name!.toLowerCase() === 'hsl'
      ? hslChannels(...values)
      : ([
          firstUnit ? values[0] * 2.55 : values[0],
          secondUnit ? values[1] * 2.55 : values[1],
          thirdUnit ? values[2] * 2.55 : values[2],
        ] as const)
  return [
    channelFraction(channels[0]),
    channelFraction(channels[1]),
    channelFraction(channels[2]),
    alpha === undefined ? 1 : alphaFraction(Number(alpha) / (alphaUnit ? 100 : 1)),
  ]
}

/** A hexadecimal colour in lower case with two digits for each channel; nothing for other texts. */
export function expandHexColor(text: string): string | undefined {
  if (!HEXADECIMAL.test(text)) return undefined
  const color = text.toLowerCase()
  // With the hash sign, three or four digits make at most five characters; each digit is doubled,
  // so #1a2 becomes #11aa22.
  return color.length <= 5 ? color.replace(/[0-9a-f]/g, '$&$&') : color
}

function parseHexadecimal(color: string): Rgba {
  const channel = (index: number) =>
    Number.parseInt(color.slice(index * 2 + 1, index * 2 + 3), 16) / 255
  return [channel(0), channel(1), channel(2), color.length === 9 ? channel(3) : 1]
}

function hslChannels(hue: number, saturation: number, lightness: number) {
  // The second remainder lifts negative hues: -120 becomes 240, which is sector 4.
  const sector = (((hue % 360) + 360) % 360) / 60
  const s = clamp(saturation, 0, 100) / 100
  const l = clamp(lightness, 0, 100) / 100
  const chroma = (1 - Math.abs(2 * l - 1)) * s
  const second = chroma * (1 - Math.abs((sector % 2) - 1))
  const sectors = [
    [chroma, second, 0],
    [second, chroma, 0],
    [0, chroma, second],
    [0, second, chroma],
    [second, 0, chroma],
    [chroma, 0, second],
  ] as const
  // For a hue of 480, full saturation and a lightness of 25, the sector is 2, the chroma 0.5 and
  // the offset 0, so green alone gets 127.5, later rounded to 128.
  const [red, green, blue] = sectors[Math.floor(sector)] ?? sectors[5]
  const offset = l - chroma / 2
  return [(red + offset) * 255, (green + offset) * 255, (blue + offset) * 255] as const
}

function channelFraction(value: number): number {
  return Math.round(clamp(value, 0, 255)) / 255
}

function alphaFraction(value: number): number {
  return Math.round(clamp(value, 0, 1) * 1000) / 1000
}

function clamp(value: number, smallest: number, largest: number): number {
  return Math.min(largest, Math.max(smallest, value))
}
