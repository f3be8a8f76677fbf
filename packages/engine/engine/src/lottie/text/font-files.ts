import type { LottieFont } from '../live/index.ts'
import { lottieFontStyle } from './font-style.ts'

const FETCH_LIMIT_MS = 60_000

const fontFaceLoads = new Map<string, Promise<void>>()

export const hasFontFace = (font: LottieFont): boolean => {
  const { style, weight } = lottieFontStyle(font)
  return [...document.fonts].some(
    (face) =>
      face.family.replace(/^"(.*)"$/, '$1') === font.fFamily &&
      face.style === style &&
      face.weight === weight,
  )
}

// The page's policy refuses a face made from an address, but not one made from bytes.
const addFontFace = async (font: LottieFont): Promise<void> => {
  if (hasFontFace(font)) return
  const response = await fetch(font.fPath!, { signal: AbortSignal.timeout(FETCH_LIMIT_MS) })
  if (!response.ok) throw new Error(`HTTP ${response.status}`)
  const face = new FontFace(
    String(font.fFamily),
    await response.arrayBuffer(),
    lottieFontStyle(font),
  )
  document.fonts.add(await face.load())
}

/** All players of the page share one load; one that failed is tried again by the next. */
export const loadFontFile = (font: LottieFont): Promise<void> => {
  const { style, weight } = lottieFontStyle(font)
  const key = JSON.stringify([font.fFamily, style, weight, font.fPath])
  const load =
    fontFaceLoads.get(key) ??
    addFontFace(font).catch((error: unknown) => {
      fontFaceLoads.delete(key)
      throw error
    })
  fontFaceLoads.set(key, load)
  return load
}
