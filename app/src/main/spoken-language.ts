import { type Locale, SUPPORTED_LOCALES } from '@kavrix/desktop-bridge'

/** The language in which the main process's own dialogs address a person with this locale. */
export const spokenLanguageOf = (locale: string): Locale =>
  SUPPORTED_LOCALES.find((language) => language === locale.split('-', 1)[0]) ?? 'en'
