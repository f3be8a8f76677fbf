/*
 * Lists the translation catalogues and brings them into an i18next instance. A request is first
 * reduced to the namespaces that the instance lacks in that language; these are loaded side by
 * side and added together. The load function can be replaced, which lets callers do without the
 * network.
 */
import type { i18n } from 'i18next'

import type { Locale } from '../configuration/index.ts'
import type { TranslationKey } from './catalog-types.ts'

export const CATALOG_NAMESPACES = [
  'assistant',
  'auth',
  'calendar',
  'collection_v2',
  'common',
  'create',
  'create_flow',
  'credits',
  'desktop',
  'editor',
  'error',
  'home',
  'layout',
  'native-editor',
  'not_found',
  'onboarding',
  'projects',
  'proposal',
  'proposal_studio',
  'results',
  'settings',
  'setup',
  'shared',
  'studio',
  'workspace',
] as const

export type CatalogNamespace = (typeof CATALOG_NAMESPACES)[number]

export type Catalog = { [key: string]: string | Catalog }

export function isCatalogNamespace(value: unknown): value is CatalogNamespace {
  return CATALOG_NAMESPACES.some((namespace) => namespace === value)
}

/** Marks a text as a translation key where it is stored long before it is translated. */
export function i18nKey<Key extends TranslationKey>(key: Key): Key {
  return key
}

/**
 * For 'fr' and 'home' this asks for '/locales/fr/home.json' on the page's own origin.
 */
export async function loadCatalog(language: Locale, namespace: CatalogNamespace): Promise<Catalog> {
  const path = `/locales/${language}/${namespace}.json`
  const answer = await fetch(path)
  // fetch does not reject on a status such as 404, so the status has to be turned into a failure
  // here.
  if (!answer.ok) throw new Error(`Missing catalog ${path}`)
  return answer.json()
}

/** Adds all of the missing catalogues or, when one of them cannot be loaded, none. */
export async function addMissingNamespaces(
  instance: i18n,
  language: Locale,
  namespaces: readonly CatalogNamespace[],
  load = loadCatalog,
): Promise<void> {
  const missing = [...new Set(namespaces)].filter(
    (namespace) => !instance.hasResourceBundle(language, namespace),
  )
  // Waiting for all before the first is added is what leaves the instance untouched after a
  // failure. The results keep the order of missing, so the index below pairs them.
  const catalogs = await Promise.all(missing.map((namespace) => load(language, namespace)))
  for (const [index, namespace] of missing.entries()) {
    // The two flags merge deeply and overwrite, so overlapping calls may add the same catalogue
    // twice.
    instance.addResourceBundle(language, namespace, catalogs[index], true, true)
  }
}
