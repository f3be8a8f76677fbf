/*
 * Reads saved palettes and finds the one that recolours a Lottie clip. Faults in the saved colours
 * are reported, not thrown, so the clip is still converted, if need be without recolouring.
 */
import type { Palette } from '@kavrix/editor-document'
import { parsePalette } from '@kavrix/engine/lottie-document'

import { errorMessageOf, type ReportIssue } from '../issues/index.ts'
import { boundPaletteSlots, parsePaletteSlots } from '../palette/index.ts'
import type { ConversionState } from './conversion-state.ts'

/**
 * Each error is reported separately, and the parser's palette is returned even if there were some.
 */
export function readPalette(
  saved: unknown,
  path: string,
  report: ReportIssue,
): Palette | undefined {
  const { palette, errors } = parsePalette(saved)
  for (const message of errors) report({ code: 'invalid-palette', path, message })
  return palette
}

export type ScopePalette = {
  palette?: Palette
  /** The colours that the animation was drawn with; they tell which of its colours are slots. */
  authoring?: ReturnType<typeof parsePaletteSlots>
}

export function lottieScopePalette(
  { scopesByClipId, report }: ConversionState,
  clipId: string,
  path: string,
): ScopePalette {
  const scopes = scopesByClipId.get(clipId) ?? []
  const [scope] = scopes
  if (!scope) return {}
  // Overlapping scopes are not merged. With two of them the second has no effect beyond this
  // report.
  if (scopes.length > 1) {
    const message = `Lottie ${clipId} belongs to ${scopes.length} palette scopes; the first binds it`
    report({ code: 'palette-scope-overlap', path, message, details: { clipId } })
  }
  try {
    const slots = boundPaletteSlots(scope.palette)
    // An empty slot map becomes undefined, so that a caller's `??` can fall back to another
    // palette. Without an authoring palette the scope's own one tells the slots.
    return {
      palette: slots?.size ? { slots: Object.fromEntries(slots) } : undefined,
      authoring: parsePaletteSlots(scope.authoringPalette ?? scope.palette),
    }
  } catch (error) {
    const message = `${errorMessageOf(error)}; Lottie recolouring lost`
    report({ code: 'invalid-palette', path, message, details: { clipId } })
    // If either palette fails to parse, both are dropped.
    return {}
  }
}
