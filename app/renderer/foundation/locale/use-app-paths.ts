/*
 * Gives components the addresses of the app in the current language, and the current address
 * without its language. The language is read from i18next and handed to appPath, while the reverse
 * way strips the prefix from the router's location.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'

import { FALLBACK_LOCALE, isSupportedLocale, type Locale } from '../configuration/index.ts'
import { APP_PATHS, appPath, stripLocalePrefix } from './app-paths.ts'

/** What the navigation compares the current path with. */
export const SHELL_DESTINATIONS = {
  landing: APP_PATHS.index,
  home: APP_PATHS.home,
  projects: APP_PATHS.projects,
  collection: APP_PATHS.collection,
  calendar: APP_PATHS.calendar,
  settings: APP_PATHS.settings,
} as const

export function useAppLocale(): Locale {
  const { i18n } = useTranslation()
  // i18next types its language as a plain string, so it is narrowed here and anything unsupported
  // counts as the fallback.
  return isSupportedLocale(i18n.language) ? i18n.language : FALLBACK_LOCALE
}

export function useAppPaths() {
  const locale = useAppLocale()
  // The same object is returned until the locale changes, so it can stand in dependency lists.
  return useMemo(
    () => ({
      landing: appPath('index', {}, locale),
      home: appPath('home', {}, locale),
      welcome: appPath('welcome', {}, locale),
      generating: appPath('generating', {}, locale),
      projects: appPath('projects', {}, locale),
      calendar: appPath('calendar', {}, locale),
      settings: appPath('settings', {}, locale),
      settingsAdvanced: appPath('settingsAdvanced', {}, locale),
      settingsConnections: appPath('settingsConnections', {}, locale),
      settingsHelp: appPath('settingsHelp', {}, locale),
    }),
    [locale],
  )
}

/**
 * On '/es/projects' this gives '/projects', which can be compared with SHELL_DESTINATIONS.
 */
export function useUnlocalizedPathname(): string {
  return stripLocalePrefix(useLocation().pathname)
}
