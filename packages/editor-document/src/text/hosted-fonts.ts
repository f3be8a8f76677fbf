/** The family that stands in for each system family: the renderer draws only hosted fonts. */
export const hostedFontFallbacks = {
  'Brush Script MT': 'Tinos',
  Bookman: 'Tinos',
  Palatino: 'Tinos',
  'Times New Roman': 'Tinos',
  Georgia: 'Gelasio',
  Garamond: 'EB Garamond',
  Helvetica: 'Arimo',
  Arial: 'Arimo',
  'Arial Black': 'Archivo Black',
  'Trebuchet MS': 'Fira Sans',
  Impact: 'Anton',
  'Courier New': 'Cousine',
  'Comic Sans MS': 'Comic Neue',
  Verdana: 'Noto Sans',
  Tahoma: 'Noto Sans',
} as const

const fallbacksByName = new Map(
  Object.entries(hostedFontFallbacks).map(([systemFamily, hostedFamily]) => [
    systemFamily.toLowerCase(),
    { systemFamily, hostedFamily },
  ]),
)

export function hostedFallbackOf(
  family: string,
): { systemFamily: string; hostedFamily: string } | undefined {
  const trimmed = family.trim()
  const quoted = /^(["'])(.*)\1$/s.exec(trimmed)?.[2]
  return fallbacksByName.get((quoted ?? trimmed).trim().toLowerCase())
}
