import type { CatalogNamespace, TranslationKey } from '../../foundation/locale/index.ts'
import type { ResolvedTheme } from '../../foundation/theme/index.ts'

/** What a route declares about its screen. */
export type RouteHandle = {
  i18n?: readonly CatalogNamespace[]
  /** Translation keys of the window's title and the page's description. */
  title?: TranslationKey
  description?: TranslationKey
  theme?: ResolvedTheme
}
