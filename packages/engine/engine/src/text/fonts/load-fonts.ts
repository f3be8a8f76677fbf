/*
 * Loads font families into the page, each at most once. A name is normalized and resolved to its
 * catalogue source, then its faces are fetched, added to `document.fonts` and recorded. Two
 * module-wide collections, one of finished and one of running loads, let calls share the work.
 */
import { invalidateFontGeneration } from '../../compositor/index.ts'
import { normalizeFontFamily } from './family-names.ts'
import { type FontSource, resolveFontFamily } from './font-catalogue.ts'
import { recordFontCoverage } from './font-coverage.ts'
import { fetchFontFaces } from './font-faces.ts'

export class FontUnknownError extends Error {
  override readonly name = 'FontUnknownError'
  readonly family: string

  constructor(family: string) {
    super(
      family === ''
        ? 'The text names no font family (the browser would draw it in its default font)'
        : `Font family "${family}" is not in the hosted catalog`,
    )
    this.family = family
  }
}

/**
 * Holds the family names of the sources, not the spellings that callers use.
 */
const loadedFontFamilies = new Set<string>()
const fontLoadsInFlight = new Map<string, Promise<void>>()

/**
 * An unknown name gives false instead of an error, and an empty list gives true.
 */
export function fontFamiliesLoaded(names: readonly string[]): boolean {
  return names.every((name) => {
    const source = resolveFontFamily(name)
    return source !== undefined && loadedFontFamilies.has(source.family)
  })
}

/** A family is loaded once for the page; one that failed is tried again by the next call. */
export async function loadFontFamilies(names: readonly string[]): Promise<void> {
  await Promise.all([...new Set(names.map(normalizeFontFamily))].map(loadFontFamily))
}

async function loadFontFamily(name: string): Promise<void> {
  const source = resolveFontFamily(name)
  if (!source) throw new FontUnknownError(name)
  const { family } = source
  if (loadedFontFamilies.has(family)) return
  // Nothing is awaited between the lookup and the `set`, so two callers cannot both start a load.
  // The entry goes away on failure too, which is what lets a later call try again.
  const load =
    fontLoadsInFlight.get(family) ??
    addFamily(source).finally(() => fontLoadsInFlight.delete(family))
  fontLoadsInFlight.set(family, load)
  await load
}

async function addFamily(source: FontSource): Promise<void> {
  // All faces are fetched before the first is added, so a failure leaves the page as it was. The
  // steps after this run without a pause, and the family counts as loaded only at the end.
  const faces = await fetchFontFaces(source)
  for (const face of faces) document.fonts.add(face)
  recordFontCoverage(source.family, faces)
  invalidateFontGeneration(faces)
  loadedFontFamilies.add(source.family)
}
