/** The fonts that texts may be drawn in: their catalogue, and their loading into the page. */

export { captionFontFamilies, normalizeFontFamily, styleFontFamilies } from './family-names.ts'
export {
  findHostedFont,
  fontCatalog,
  fontStylesheetUrl,
  hostedFontWeights,
  registerCustomFont,
  registerKomikaAxis,
} from './font-catalogue.ts'
export { auditFontCoverage } from './font-coverage.ts'
export { fetchFontFaces } from './font-faces.ts'
export { hostedFontCatalog } from './hosted-families.ts'
export { fontFamiliesLoaded, FontUnknownError, loadFontFamilies } from './load-fonts.ts'
export {
  beginTextFontsPass,
  clearTextFontsState,
  createTextFontsState,
  demandTextFonts,
  endTextFontsPass,
  loadTextFontFamilies,
  textFontsReady,
  type TextFontsState,
} from './fonts-state.ts'
