/*
 * Loads the translations that routes declare. Names come either from a table looked up by route
 * pattern or from the handles of the matched routes, and both ways end in loadNamespaces. That
 * function works on the shared i18next instance, so one has to be created first; until then
 * requests are dropped silently.
 */
import { useEffect } from 'react'
import { useMatches } from 'react-router'

import { FALLBACK_LOCALE, isSupportedLocale } from '../configuration/index.ts'
import {
  addMissingNamespaces,
  type CatalogNamespace,
  isCatalogNamespace,
  loadCatalog,
} from './catalogs.ts'
import { existingI18n } from './translation-instance.ts'

export type RouteNamespaceTable = Readonly<Record<string, readonly CatalogNamespace[]>>

let table: RouteNamespaceTable = {}

export function setRouteNamespaceTable(next: RouteNamespaceTable): void {
  table = next
}

/** Table keys have neither a leading nor a trailing slash. */
export function normalizedPattern(pattern: string): string {
  // '/projects/:projectId/' becomes 'projects/:projectId', and '/' becomes the empty string.
  return pattern.split('/').filter(Boolean).join('/')
}

export async function loadRouteNamespaces(
  { pattern }: { pattern: string },
  load = loadCatalog,
): Promise<void> {
  // A pattern that the table does not know loads nothing and is no error.
  await loadNamespaces(table[normalizedPattern(pattern)] ?? [], load)
}

export function useRouteNamespaceLoader(): void {
  const matches = useMatches()
  useEffect(() => {
    // A parent route and its child may declare the same namespace; the duplicates are removed when
    // the missing ones are worked out.
    void loadNamespaces(matches.flatMap((match) => declaredNamespaces(match.handle)))
  }, [matches])
}

export function declaredNamespaces(handle: unknown): CatalogNamespace[] {
  if (typeof handle !== 'object' || handle === null || !('i18n' in handle)) return []
  // Route handles are untyped at this point, so entries that name no catalogue are left out.
  return Array.isArray(handle.i18n) ? handle.i18n.filter(isCatalogNamespace) : []
}

/** Never rejects. For texts that are shown where no route has declared them. */
export async function loadNamespaces(
  namespaces: readonly CatalogNamespace[],
  load = loadCatalog,
  language = existingI18n()?.language,
): Promise<void> {
  const instance = existingI18n()
  if (!instance || !isSupportedLocale(language)) return
  // The retry below passes the fallback language, so a second failure is only logged and the
  // recursion ends there.
  try {
    await addMissingNamespaces(instance, language, namespaces, load)
  } catch (error) {
    console.error("Could not load the route's translations", error)
    // A screen in English is of more use than one of bare keys.
    if (language !== FALLBACK_LOCALE) await loadNamespaces(namespaces, load, FALLBACK_LOCALE)
  }
}
