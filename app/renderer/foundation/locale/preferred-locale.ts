import { desktopPreferredLocales } from '../api/index.ts'
import { FALLBACK_LOCALE, isSupportedLocale, type Locale } from '../configuration/index.ts'

/** Nothing outside the desktop application. */
export function preferredDesktopLocale(): Locale | null {
  const preferred = desktopPreferredLocales()
  return preferred && supportedLocaleOf(preferred)
}

export function supportedLocaleOf(languages: readonly string[]): Locale {
  const primary = languages.map((language) => language.split('-')[0]?.toLowerCase())
  return primary.find(isSupportedLocale) ?? FALLBACK_LOCALE
}
