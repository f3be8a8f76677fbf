import { type AnalyticsSettings, analyticsSettingsOf } from '../../foundation/analytics/index.ts'
import type { Session, User } from '../../foundation/api/index.ts'
import type { Catalog, Locale } from '../../foundation/locale/index.ts'
import type { ThemePreference } from '../../foundation/theme/index.ts'
import errorCatalog from '../../locales/en/error.json'
import notFoundCatalog from '../../locales/en/not_found.json'

/** What the root route knows before anything is asked of the service. */
export type RootData = {
  locale: Locale
  /** The English texts of the error pages, which must never depend on a request. */
  resources: Readonly<Record<string, Catalog>>
  analytics: AnalyticsSettings
  session: Session | null
  user: User | null
  theme?: ThemePreference
}

export const ERROR_PAGE_CATALOGS = { not_found: notFoundCatalog, error: errorCatalog }

export function rootDataOf(locale: Locale): RootData {
  return {
    locale,
    resources: ERROR_PAGE_CATALOGS,
    analytics: analyticsSettingsOf(),
    session: null,
    user: null,
  }
}
