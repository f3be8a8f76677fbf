/** A number that grows whenever the page's fonts change; one for all compositors. */

const COMPARED_VALUES = [
  'status',
  'family',
  'style',
  'weight',
  'stretch',
  'unicodeRange',
  'featureSettings',
  'ascentOverride',
  'descentOverride',
  'lineGapOverride',
  'display',
] as const satisfies readonly (keyof FontFace)[]

const faces = new Map<FontFace, string[]>()
let generation = 0
let isComparisonDue = true

const pageFaces = (): Iterable<FontFace> => {
  const scope = globalThis as { document?: Document; fonts?: FontFaceSet }
  return scope.document?.fonts ?? scope.fonts ?? []
}

/** Brings the remembered faces up to date and tells whether that changed anything. */
const compareFaces = (): boolean => {
  const present = new Set(pageFaces())
  let hasChanged = false
  for (const face of present) {
    const known = faces.get(face)
    if (known && COMPARED_VALUES.every((name, index) => face[name] === known[index])) continue
    faces.set(
      face,
      COMPARED_VALUES.map((name) => face[name]),
    )
    hasChanged = true
  }
  if (faces.size === present.size) return hasChanged
  for (const face of faces.keys()) if (!present.has(face)) faces.delete(face)
  return true
}

export const fontFacesGeneration = (): number => {
  if (isComparisonDue && compareFaces()) generation += 1
  isComparisonDue = false
  return generation
}

/** Every visual pass begins with this; a font loader calls it too, having added faces. */
export const invalidateFontGeneration = (): void => {
  isComparisonDue = true
}
