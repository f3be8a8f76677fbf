import { demandTextFonts, textFontsReady, type TextFontsState } from '../fonts/index.ts'
import { layoutTextClip, type TextClipLayout } from './layout-text-clip.ts'
import type { TextClipRequest } from './text-clip-request.ts'

export type TextSourceRequest = { families: readonly string[]; layout?: TextClipRequest }

/** `fonts` ends when the load does, with or without success. */
export type PreparedText =
  | { ready: true; fonts: Promise<void>; layout?: TextClipLayout; error?: undefined }
  | { ready: false; fonts: Promise<void>; layout?: undefined; error?: Error }

/** A text is laid out only once its fonts are there, so it never shows in a fallback. */
export function prepareTextFonts(
  state: TextFontsState,
  ownerKey: string,
  { families, layout }: TextSourceRequest,
): PreparedText {
  const entry = demandTextFonts(state, ownerKey, families)
  const { fonts, error } = entry
  if (!textFontsReady(entry)) return { ready: false, fonts, error }
  return { ready: true, fonts, layout: layout && layoutTextClip(state.visual(), layout) }
}
