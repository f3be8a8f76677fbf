import { configureEngine, configureTrace } from '@kavrix/engine/configuration'
import { StrictMode, startTransition } from 'react'
import { createRoot } from 'react-dom/client'
import { I18nextProvider } from 'react-i18next'
import { createBrowserRouter, matchRoutes } from 'react-router'
import { RouterProvider } from 'react-router/dom'

import { ignorePressesOnArrivals } from '../design-system/index.ts'
import { getAppConfig } from '../foundation/configuration/index.ts'
import {
  ignoreCaughtError,
  installStaleBuildReloadGuard,
  reportRouteRenderError,
  startErrorReporting,
} from '../foundation/error-reporting/index.ts'
import {
  ensureLocaleResources,
  FALLBACK_LOCALE,
  getI18n,
  isSupportedLocale,
  preferredDesktopLocale,
  setRouteNamespaceTable,
} from '../foundation/locale/index.ts'
import { clearHandoffTokensFromUrl } from '../foundation/session/index.ts'
import { ERROR_PAGE_CATALOGS } from '../routes/root/index.ts'
import { ROUTE_MANIFEST, ROUTE_NAMESPACE_TABLE } from '../routes/route-manifest.ts'
import { PAGE_CONTAINER_ID } from './page-container.ts'

/** Runs once for each load of the page. */
export async function startPage(): Promise<void> {
  installStaleBuildReloadGuard()
  clearHandoffTokensFromUrl()
  ignorePressesOnArrivals()
  await startErrorReporting({ routePatternOf })
  prepareEngine()

  const documentLocale = document.documentElement.lang
  const locale =
    preferredDesktopLocale() ??
    (isSupportedLocale(documentLocale) ? documentLocale : FALLBACK_LOCALE)
  const translations = getI18n(locale)
  ensureLocaleResources(translations, FALLBACK_LOCALE, ERROR_PAGE_CATALOGS)
  setRouteNamespaceTable(ROUTE_NAMESPACE_TABLE)
  document.documentElement.lang = locale

  const router = createBrowserRouter(ROUTE_MANIFEST)
  const container = document.getElementById(PAGE_CONTAINER_ID)!
  startTransition(() => {
    createRoot(container, { onCaughtError: ignoreCaughtError }).render(
      <StrictMode>
        <I18nextProvider i18n={translations}>
          <RouterProvider router={router} onError={reportRouteRenderError} />
        </I18nextProvider>
      </StrictMode>,
    )
  })
}

function prepareEngine(): void {
  configureTrace({ mode: 'prod' })
  const config = getAppConfig()
  configureEngine({
    staticAssetsBase: config.STATIC_ASSETS_BASE,
    fontStylesheetBase: config.FONT_STYLESHEET_BASE,
    legacyPlaceholderUrl: new URL('/images/placeholder.png', config.WEB_URL).href,
  })
}

function routePatternOf(path: string): string {
  const matches = matchRoutes(ROUTE_MANIFEST, path) ?? []
  const pattern = matches.map(({ route }) => route.path).filter(Boolean)
  return `/${pattern.join('/')}`
}
