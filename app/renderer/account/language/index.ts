export { useChangeLocale } from './use-change-locale.ts'
export { useLanguageOptions } from './use-language-options.ts'
