/*
 * Turns a caption's family and weight into a font the canvas or page can use, and loads the faces
 * behind it. Weights are moved to one that `hostedFontWeights` lists for the family. Loading first
 * asks the engine, and an unknown family is then fetched and added to `document.fonts`. The hook
 * reports when that attempt has settled, whether or not the font could be had.
 */
import {
  fetchFontFaces,
  fontStylesheetUrl,
  FontUnknownError,
  hostedFontWeights,
  loadFontFamilies,
  normalizeFontFamily,
  registerKomikaAxis,
} from '@kavrix/engine/fonts'
import { useEffect, useState } from 'react'

import type { CaptionStylePart } from './caption-style-record.ts'

const NAMED_WEIGHTS = new Map([
  ['normal', 400],
  ['regular', 400],
  ['medium', 500],
  ['semibold', 600],
  ['bold', 700],
  ['extrabold', 800],
  ['black', 900],
])

/** The weight of the family nearest to the one asked for; the lighter on a tie. */
export function captionFontWeight(family: string, weight: number | string = 400): number {
  // 'Bold' gives 700 and '650' gives 650; a text that is neither a known name nor a number, such
  // as 'heavy', gives 400.
  const asked =
    typeof weight === 'number'
      ? weight
      : (NAMED_WEIGHTS.get(weight.toLowerCase()) ?? (Number.parseInt(weight, 10) || 400))
  // The strict comparison keeps the earlier weight on a tie, so the list has to ascend for the
  // lighter one to win: of 400 and 700, 550 gets 400.
  return hostedFontWeights(family).reduce((nearest, served) =>
    Math.abs(served - asked) < Math.abs(nearest - asked) ? served : nearest,
  )
}

export const fontStackOf = (family: string) => `"${normalizeFontFamily(family)}", sans-serif`

export function canvasFontOf(
  { fontStyle = 'normal', fontWeight }: CaptionStylePart,
  size: number,
  family: string | undefined,
): string {
  return family
    ? `${fontStyle} ${captionFontWeight(family, fontWeight)} ${size}px ${fontStackOf(family)}`
    : `${fontStyle} ${fontWeight ?? 'normal'} ${size}px sans-serif`
}

/**
 * Holds promises rather than results, so callers that ask during a load share it and the faces are
 * added once.
 */
const unlistedFonts = new Map<string, Promise<void>>()

/** The service has more families than the editor offers, and caption styles may use them. */
function loadUnlistedFont(family: string): Promise<void> {
  const load = unlistedFonts.get(family) ?? addUnlistedFont(family)
  unlistedFonts.set(family, load)
  return load
}

async function addUnlistedFont(family: string): Promise<void> {
  const cssUrl = fontStylesheetUrl(family, hostedFontWeights(family))
  for (const face of await fetchFontFaces({ family, cssUrl })) document.fonts.add(face)
}

/** Never fails: a family that cannot be had is drawn in the fallback font. */
export async function loadCaptionFont(family: string): Promise<void> {
  registerKomikaAxis()
  await loadFontFamilies([family])
    .catch((error: unknown) => {
      // Only an unknown family takes this second route; any other error ends here without one.
      if (error instanceof FontUnknownError && error.family) return loadUnlistedFont(error.family)
    })
    .catch(() => {})
}

export function useLoadedCaptionFont(family: string | undefined): boolean {
  const [settled, setSettled] = useState<string>()
  useEffect(() => {
    if (!family) return
    let isWanted = true
    // Without the flag, a slow load of an earlier family could settle last and overwrite the newer
    // name, leaving the hook at false.
    void loadCaptionFont(family).then(() => isWanted && setSettled(family))
    return () => {
      isWanted = false
    }
  }, [family])
  // Comparing names makes this false in the very render that changes the family, with no reset
  // needed.
  return !family || settled === family
}
