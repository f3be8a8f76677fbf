/*
 * Offers the languages as pairs of value and translated label, for use in a picker.
 */
import { useTranslation } from 'react-i18next'

import { i18nKey, type Locale, type TranslationKey } from '../../foundation/locale/index.ts'

export type LanguageOption = { value: Locale; label: string }

/**
 * Record makes the compiler ask for a line per Locale, and the order of the lines is the order of
 * the options.
 */
const LANGUAGES: Record<Locale, TranslationKey> = {
  en: i18nKey('layout:user_menu.language_en'),
  es: i18nKey('layout:user_menu.language_es'),
  pt: i18nKey('layout:user_menu.language_pt'),
  fr: i18nKey('layout:user_menu.language_fr'),
  it: i18nKey('layout:user_menu.language_it'),
}

export function useLanguageOptions(): LanguageOption[] {
  const { t } = useTranslation()
  return (Object.keys(LANGUAGES) as Locale[]).map((value) => ({
    value,
    label: t(LANGUAGES[value]),
  }))
}
