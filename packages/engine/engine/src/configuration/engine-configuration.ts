/** Where the engine finds what ships with the product rather than with a project. */
export type EngineConfiguration = {
  staticAssetsBase: string
  fontStylesheetBase: string
  /** The address that projects of the older editor hold for an empty frame's picture. */
  legacyPlaceholderUrl: string
}

const current: EngineConfiguration = {
  staticAssetsBase: 'https://static.kavrix.example',
  fontStylesheetBase: 'https://fonts.googleapis.com',
  legacyPlaceholderUrl: 'https://kavrix.example/images/placeholder.png',
}

export const engineConfiguration: Readonly<EngineConfiguration> = current

/** Called once by the page, before the first text is drawn. */
export function configureEngine(configuration: EngineConfiguration): void {
  setStaticAssetsBase(configuration.staticAssetsBase)
  current.fontStylesheetBase = withoutTrailingSlashes(configuration.fontStylesheetBase)
  current.legacyPlaceholderUrl = configuration.legacyPlaceholderUrl
}

export function setStaticAssetsBase(base: string): void {
  current.staticAssetsBase = withoutTrailingSlashes(base)
}

export const staticAssetUrl = (path: string): string => `${current.staticAssetsBase}/${path}`

const withoutTrailingSlashes = (address: string): string => address.replace(/\/+$/, '')
