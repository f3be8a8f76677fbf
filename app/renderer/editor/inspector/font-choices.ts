/*
 * The families and weights a font picker offers, with weights as text so that they can be compared
 * directly.
 */
import { fontCatalog, hostedFontWeights, normalizeFontFamily } from '@kavrix/engine/fonts'

export const defaultFontWeight = '400'

/**
 * Names that become equal once normalized are listed once.
 */
export const fontPickerFamilies: readonly string[] = [
  ...new Set(fontCatalog.map(({ family }) => normalizeFontFamily(family))),
].sort((a, b) => a.localeCompare(b, 'en', { sensitivity: 'base' }))

export const fontWeightNames: Record<string, string | undefined> = {
  100: 'Thin',
  200: 'ExtraLight',
  300: 'Light',
  400: 'Regular',
  500: 'Medium',
  600: 'SemiBold',
  700: 'Bold',
  800: 'ExtraBold',
  900: 'Black',
}

export function weightTextOf(weight: string | number | undefined): string {
  // `bold` and 700 both give `700`; `normal` and nothing give `400`.
  if (weight === undefined || weight === 'normal') return defaultFontWeight
  return weight === 'bold' ? '700' : String(weight)
}

export function weightsOf(family: string): string[] {
  return hostedFontWeights(family).map(String)
}
