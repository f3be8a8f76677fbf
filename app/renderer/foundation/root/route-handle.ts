import type { ResolvedTheme } from '../../account/theme/index.ts'
import type { CatalogNamespace } from '../locale/index.ts'

/** What a route declares about its screen. */
export type RouteHandle = {
  i18n?: readonly CatalogNamespace[]
  /** Translation keys of the window's title and the page's description. */
  title?: string
  description?: string
  theme?: ResolvedTheme
}
