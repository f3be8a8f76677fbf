/*
 * Creates i18next instances and keeps the one that the page shares. Instances start without texts;
 * catalogues are added later, either by the loaders or in one go through ensureLocaleResources.
 */
import { createInstance, type i18n } from 'i18next'
import { initReactI18next } from 'react-i18next'

import { FALLBACK_LOCALE, type Locale } from '../configuration/index.ts'
import type { Catalog } from './catalogs.ts'

let instance: i18n | undefined

/** The page's one translation instance; only its first caller chooses the language. */
export function getI18n(locale: Locale = FALLBACK_LOCALE): i18n {
  instance ??= createI18n(locale)
  return instance
}

/**
 * Unlike getI18n this creates nothing, so asking early does not fix the language.
 */
export function existingI18n(): i18n | undefined {
  return instance
}

export function createI18n(locale: Locale = FALLBACK_LOCALE): i18n {
  const created = createInstance()
  // With initAsync off, the instance can be used as soon as it is returned. Components do not
  // suspend for missing texts; binding to 'added' renders them again when a catalogue arrives.
  void created.use(initReactI18next).init({
    lng: locale,
    fallbackLng: FALLBACK_LOCALE,
    defaultNS: 'common',
    resources: { [locale]: {} },
    initAsync: false,
    interpolation: { escapeValue: false },
    react: { useSuspense: false, bindI18nStore: 'added' },
  })
  return created
}

export function ensureLocaleResources(
  target: i18n,
  language: Locale,
  catalogs: Readonly<Record<string, Catalog>>,
): void {
  for (const [namespace, catalog] of Object.entries(catalogs)) {
    // A bundle that is already there stays as it is, so passing the same catalogues again is
    // harmless.
    if (target.hasResourceBundle(language, namespace)) continue
    target.addResourceBundle(language, namespace, catalog, true, true)
  }
}
