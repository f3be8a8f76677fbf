/** The fonts that texts may be drawn in: their catalogue, and their loading into the page. */

export { captionFontFamilies, normalizeFontFamily, styleFontFamilies } from './family-names.ts'
export {
  customFontFamilies,
  findHostedFont,
  fontCatalog,
  type FontCatalogEntry,
  type FontSource,
  fontStylesheetUrl,
  hostedFontWeights,
  registerCustomFont,
  registerKomikaAxis,
  resolveFontFamily,
} from './font-catalogue.ts'
export { auditFontCoverage } from './font-coverage.ts'
export { hostedFontCatalog, type HostedFontFamily } from './hosted-families.ts'
export { fontFamiliesLoaded, FontUnknownError, loadFontFamilies } from './load-fonts.ts'
export {
  beginTextFontsPass,
  clearTextFontsState,
  createTextFontsState,
  demandTextFonts,
  endTextFontsPass,
  type FontStateEntry,
  loadTextFontFamilies,
  textFontsReady,
  type TextFontsState,
} from './fonts-state.ts'
