import { useTranslation } from 'react-i18next'

import { i18nKey, type Locale, type TranslationKey } from '../../foundation/locale/index.ts'

export type LanguageOption = { value: Locale; label: string }

const LANGUAGES: readonly { value: Locale; textKey: TranslationKey }[] = [
  { value: 'en', textKey: i18nKey('layout:user_menu.language_en') },
  { value: 'es', textKey: i18nKey('layout:user_menu.language_es') },
  { value: 'pt', textKey: i18nKey('layout:user_menu.language_pt') },
  { value: 'fr', textKey: i18nKey('layout:user_menu.language_fr') },
  { value: 'it', textKey: i18nKey('layout:user_menu.language_it') },
]

export function useLanguageOptions(): LanguageOption[] {
  const { t } = useTranslation()
  return LANGUAGES.map(({ value, textKey }) => ({ value, label: t(textKey) }))
}
