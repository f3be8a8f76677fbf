/*
 * Turns the font entries of a Lottie document into the style, weight and font string that CSS
 * takes, and sorts fonts with a path by origin. The font string and the measurer both rest on the
 * same reading of style and weight, so text is measured in the face it is drawn in.
 */
import type { LottieFont } from '../live/index.ts'

const WEIGHTS = new Map([
  ['thin', '200'],
  ['light', '200'],
  ['book', '300'],
  ['regular', '400'],
  ['normal', '400'],
  ['medium', '500'],
  ['bold', '700'],
  ['black', '900'],
  ['heavy', '900'],
])

export const lottieFontStyle = ({
  fStyle,
  fWeight,
}: LottieFont): { style: string; weight: string } => {
  const words = String(fStyle ?? '')
    .toLowerCase()
    .split(' ')
  // The last word with a known weight wins, but an explicit fWeight goes before it: 'Bold Italic'
  // gives italic and 700, and an unknown word alone gives normal for both.
  const named = words.map((word) => WEIGHTS.get(word)).findLast(Boolean)
  return {
    style: words.includes('italic') ? 'italic' : 'normal',
    weight: String(fWeight || named || 'normal'),
  }
}

export const cssFontOf = (font: LottieFont, pixels: number): string => {
  const { style, weight } = lottieFontStyle(font)
  // The quotes keep a family name with spaces or digits together as one name.
  return `${style} ${weight} ${pixels}px ${JSON.stringify(font.fFamily)}`
}

/** Widths at 100 pixels, which the player scales. */
export const lottieFontMeasurer = (font: LottieFont): { measureText(text: string): number } => {
  const context = new OffscreenCanvas(500, 500).getContext('2d')!
  context.font = cssFontOf(font, 100)
  return { measureText: (text) => context.measureText(text).width }
}

/** Where a font with a path comes from. Documents say it by a letter or by a number. */
export const fontOriginOf = ({
  fPath,
  fOrigin,
  origin,
}: LottieFont): 'file' | 'stylesheet' | 'script' | undefined => {
  if (!fPath) return undefined
  if (fOrigin === 'p' || origin === 3) return 'file'
  if (fOrigin === 'g' || origin === 1) return 'stylesheet'
  return fOrigin === 't' || origin === 2 ? 'script' : undefined
}
