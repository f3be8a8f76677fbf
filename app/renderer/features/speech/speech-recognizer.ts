/*
 * Finds the speech recognition that the browser offers and gives the language tag to set on it.
 * The hook returns a constructor, not an instance, and callers have to manage without one where it
 * returns undefined.
 */
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { FALLBACK_LOCALE, isSupportedLocale, type Locale } from '../../foundation/locale/index.ts'

type RecognitionResult = { isFinal: boolean; 0: { transcript: string } }

export type Recogniser = {
  continuous: boolean
  interimResults: boolean
  lang: string
  onresult: ((event: { resultIndex: number; results: ArrayLike<RecognitionResult> }) => void) | null
  onerror: ((event: { error: string }) => void) | null
  onend: (() => void) | null
  start: () => void
  stop: () => void
}

export type RecogniserConstructor = new () => Recogniser

const LANGUAGE_TAGS: Record<Locale, string> = {
  en: 'en-US',
  es: 'es-ES',
  fr: 'fr-FR',
  it: 'it-IT',
  pt: 'pt-BR',
}

/**
 * A language that is not supported gets the tag of the fallback locale instead of failing; 'pt'
 * gives 'pt-BR'.
 */
export const speechLanguageTag = (language: string): string =>
  LANGUAGE_TAGS[isSupportedLocale(language) ? language : FALLBACK_LOCALE]

function findSpeechRecognizer(): RecogniserConstructor | undefined {
  // Some browsers have the constructor only under the webkit prefix. The plain name wins where
  // both exist.
  const page = globalThis as {
    SpeechRecognition?: RecogniserConstructor
    webkitSpeechRecognition?: RecogniserConstructor
  }
  return page.SpeechRecognition ?? page.webkitSpeechRecognition
}

/** None in the desktop application: the platform's recogniser sends the voice off the computer. */
export function useSpeechRecognizer(): RecogniserConstructor | undefined {
  return useDesktopApp().isDesktopApp ? undefined : findSpeechRecognizer()
}
