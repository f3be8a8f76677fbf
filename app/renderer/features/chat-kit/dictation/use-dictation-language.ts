import { useState } from 'react'

import type { Locale } from '../../../foundation/locale/index.ts'
import { storedText } from '../../../foundation/stored-values/index.ts'

const storedChoice = storedText('proposal.dictation-language')

const DICTATION_LANGUAGE_TAGS = {
  en: 'en-US',
  es: 'es-ES',
  pt: 'pt-BR',
  fr: 'fr-FR',
  it: 'it-IT',
  de: 'de-DE',
  nl: 'nl-NL',
  pl: 'pl-PL',
  tr: 'tr-TR',
  ja: 'ja-JP',
  ko: 'ko-KR',
  hi: 'hi-IN',
} satisfies Record<Locale, string> & Record<string, string>
type DictationLanguage = keyof typeof DICTATION_LANGUAGE_TAGS
const DICTATION_LANGUAGES = Object.keys(DICTATION_LANGUAGE_TAGS) as DictationLanguage[]

const isDictationLanguage = (code: unknown): code is DictationLanguage =>
  DICTATION_LANGUAGES.includes(code as DictationLanguage)

export function useDictationLanguage(interfaceLanguage: string) {
  const [language, setLanguage] = useState(
    () =>
      [storedChoice.read(), navigator.language.split('-')[0], interfaceLanguage].find(
        isDictationLanguage,
      ) ?? 'en',
  )
  return {
    language,
    tag: DICTATION_LANGUAGE_TAGS[language],
    options: DICTATION_LANGUAGES,
    choose(code: string): void {
      if (!isDictationLanguage(code)) return
      setLanguage(code)
      storedChoice.write(code)
    },
  }
}
