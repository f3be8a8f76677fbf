export { useChangeLocale } from './use-change-locale.ts'
export { type LanguageOption, useLanguageOptions } from './use-language-options.ts'
