/** The languages in which the application addresses people, on every screen and in every dialog. */
export const SUPPORTED_LOCALES = ['en', 'es', 'fr', 'it', 'pt'] as const

export type Locale = (typeof SUPPORTED_LOCALES)[number]
