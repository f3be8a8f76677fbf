export { FALLBACK_LOCALE, isSupportedLocale, type Locale } from '../configuration/index.ts'
export { APP_PATHS, appPath, localizePath, stripLocalePrefix } from './app-paths.ts'
export { type Catalog, type CatalogNamespace, i18nKey } from './catalogs.ts'
export type { TranslationKey } from './catalog-types.ts'
export {
  hasRestarted,
  isRestarting,
  preferredDesktopLocale,
  restartIn,
  takeChosenLocale,
} from './preferred-locale.ts'
export {
  declaredNamespaces,
  loadNamespaces,
  loadRouteNamespaces,
  normalizedPattern,
  type RouteNamespaceTable,
  setRouteNamespaceTable,
  useRouteNamespaceLoader,
} from './route-namespaces.ts'
export { ensureLocaleResources, getI18n } from './translation-instance.ts'
export {
  SHELL_DESTINATIONS,
  useAppLocale,
  useAppPaths,
  useUnlocalizedPathname,
} from './use-app-paths.ts'
export { useNamespacesReady } from './use-namespaces-ready.ts'
