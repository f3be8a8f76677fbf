import type { ResolvedCaptions, TextRunStyle } from '@kavrix/editor-document'

export type FontFamilyValue = string | readonly string[] | undefined

export function normalizeFontFamily(name: string): string {
  return name
    .trim()
    .replace(/^(["'])(.*)\1$/s, '$2')
    .trim()
}

export const familyKeyOf = (name: string): string => normalizeFontFamily(name).toLowerCase()

export const familyListOf = (value: FontFamilyValue): readonly string[] =>
  typeof value === 'string' ? [value] : (value ?? [])

/**
 * Later styles inherit from the first. A first style without a family gives the empty name, which
 * fails to load: the text would otherwise be drawn in whatever font the computer prefers.
 */
export function styleFontFamilies(
  styles: readonly (Pick<TextRunStyle, 'fontFamily'> | undefined)[],
): string[] {
  const named = styles.map((style) =>
    familyListOf(style?.fontFamily).map(normalizeFontFamily).filter(Boolean),
  )
  return [...new Set([...(named[0]?.length === 0 ? [''] : []), ...named.flat()])]
}

export function captionFontFamilies({
  hidden,
  settings,
}: Pick<ResolvedCaptions, 'hidden' | 'settings'>): string[] {
  return hidden ? [] : styleFontFamilies([settings.style, settings.activeWord, settings.activeLine])
}
