/*
 * Passes on the bridge's locales and adds a fallback and a guard that narrows unknown values.
 */
import { type Locale, SUPPORTED_LOCALES } from '@kavrix/desktop-bridge'

export { type Locale, SUPPORTED_LOCALES }

export const FALLBACK_LOCALE: Locale = 'en'

export function isSupportedLocale(value: unknown): value is Locale {
  return SUPPORTED_LOCALES.some((locale) => locale === value)
}
