export type SpokenLanguage = 'en' | 'es' | 'fr' | 'it' | 'pt'

const LANGUAGES: readonly SpokenLanguage[] = ['en', 'es', 'fr', 'it', 'pt']

/** The language in which the main process's own dialogs address a person with this locale. */
export const spokenLanguageOf = (locale: string): SpokenLanguage =>
  LANGUAGES.find((language) => language === locale.split('-', 1)[0]) ?? 'en'
