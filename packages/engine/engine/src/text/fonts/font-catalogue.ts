/*
 * Finds where a font family is loaded from. The hosted families and one built-in font form a fixed
 * list, and fonts registered at run time are kept in a separate map that is asked first. Both are
 * looked up by the normalized, lower-case family name, so case and outer quotes do not matter.
 */
import { engineConfiguration, staticAssetUrl } from '../../configuration/index.ts'
import { familyKeyOf, normalizeFontFamily } from './family-names.ts'
import { hostedFontCatalog, type HostedFontFamily } from './hosted-families.ts'

/** The address is a stylesheet's or a single font file's; it follows the configuration. */
export type FontCatalogEntry = { readonly family: string; readonly cssUrl: string }
export type FontSource = FontCatalogEntry | { family: string; url: string }

const KOMIKA_AXIS = 'Komika Axis'
const KOMIKA_AXIS_FILE = 'fonts/komika-axis.ttf'

const customFontFamilies: readonly FontCatalogEntry[] = [
  {
    family: KOMIKA_AXIS,
    // Read at each access, so a change of configuration after this module loads still counts.
    // Copying the entry with a spread would freeze the address.
    get cssUrl() {
      return staticAssetUrl(KOMIKA_AXIS_FILE)
    },
  },
]

export const fontCatalog: readonly FontCatalogEntry[] = [
  ...hostedFontCatalog.map(({ family, weights }) => ({
    family,
    get cssUrl() {
      return fontStylesheetUrl(family, weights)
    },
  })),
  ...customFontFamilies,
]

const catalogByKey = new Map(fontCatalog.map((entry) => [familyKeyOf(entry.family), entry]))
const customFontRegistry = new Map<string, { family: string; url: string }>()

export function findHostedFont(name: string): HostedFontFamily | undefined {
  const family = catalogByKey.get(familyKeyOf(name))?.family
  return hostedFontCatalog.find((entry) => entry.family === family)
}

export function fontStylesheetUrl(family: string, weights: readonly number[]): string {
  // Weights 400 and 700 of Open Sans give family=Open+Sans:wght@400;700.
  const query = `family=${family.replaceAll(' ', '+')}:wght@${weights.join(';')}&display=swap`
  return `${engineConfiguration.fontStylesheetBase}/css2?${query}`
}

export function hostedFontWeights(name: string): number[] {
  const hosted = findHostedFont(name)
  if (hosted) return [...hosted.weights]
  // A listed family that is not hosted has the single weight 400; an unknown name is assumed to
  // have regular and bold.
  return catalogByKey.has(familyKeyOf(name)) ? [400] : [400, 700]
}

export function registerCustomFont(name: string, url: string): void {
  // Registering a name again replaces its address.
  customFontRegistry.set(familyKeyOf(name), { family: normalizeFontFamily(name), url })
}

export function registerKomikaAxis(): void {
  registerCustomFont(KOMIKA_AXIS, staticAssetUrl(KOMIKA_AXIS_FILE))
}

export function resolveFontFamily(name: string): FontSource | undefined {
  const key = familyKeyOf(name)
  const listed = catalogByKey.get(key)
  const custom = customFontRegistry.get(key)
  // A registered file wins over the listed address, but the listed spelling of the family is kept.
  // An unknown name gives undefined.
  return custom ? { family: listed?.family ?? custom.family, url: custom.url } : listed
}
