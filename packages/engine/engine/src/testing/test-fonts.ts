import { configureEngine, engineConfiguration } from '../configuration/index.ts'
import { loadFontFamilies } from '../text/fonts/index.ts'

/** Points the engine at the test page's own server, which hands out the real font files. */
export function configureTestFonts(): void {
  configureEngine({
    ...engineConfiguration,
    staticAssetsBase: `${location.origin}/kavrix-static`,
    fontStylesheetBase: `${location.origin}/web-fonts`,
  })
}

export function loadTestFonts(...families: string[]): Promise<void> {
  configureTestFonts()
  return loadFontFamilies(families)
}
