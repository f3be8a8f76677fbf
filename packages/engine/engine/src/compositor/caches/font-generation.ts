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

/** Faces that may change, with their last values. */
const watched = new Map<FontFace, string[]>()
/** Comparing a thousand faces takes milliseconds, so those that never change are only counted. */
const settled = new WeakSet<FontFace>()
let faceCount = 0
let generation = 0
let isComparisonDue = true

const pageFaces = (): ReadonlySet<FontFace> => {
  const scope = globalThis as { document?: Document; fonts?: FontFaceSet }
  return scope.document?.fonts ?? scope.fonts ?? new Set()
}

/** Brings the remembered faces up to date and tells whether that changed anything. */
const compareFaces = (): boolean => {
  const present = pageFaces()
  const isAsBefore = ([face, values]: [FontFace, string[]]): boolean =>
    present.has(face) && COMPARED_VALUES.every((name, index) => face[name] === values[index])
  if (present.size === faceCount && [...watched].every(isAsBefore)) return false
  faceCount = present.size
  watched.clear()
  for (const face of present) {
    if (!settled.has(face))
      watched.set(
        face,
        COMPARED_VALUES.map((name) => face[name]),
      )
  }
  return true
}

export const fontFacesGeneration = (): number => {
  if (isComparisonDue && compareFaces()) generation += 1
  isComparisonDue = false
  return generation
}

/**
 * Every visual pass begins with this. A font loader calls it too, with the loaded faces that it has
 * added and will neither change nor remove.
 */
export const invalidateFontGeneration = (added: readonly FontFace[] = []): void => {
  for (const face of added) settled.add(face)
  isComparisonDue = true
}
