import {
  type Color,
  type PaletteSlots,
  parseCssColor,
  resolvePaletteColor,
} from '@kavrix/editor-document'

/** Documents may write a colour in more ways than a canvas and the scene-graph library can read. */
export function resolveTextColor(color: Color, palette: PaletteSlots): string {
  const text = resolvePaletteColor(color, palette)
  if (text.startsWith('#')) return text
  const [red, green, blue, alpha] = parseCssColor(text)
  return `rgba(${[red, green, blue].map((channel) => Math.round(channel * 255)).join(',')},${alpha})`
}
