/*
 * Lets a component wait for catalogues that it needs itself. Missing ones are loaded in an effect,
 * and a failure ends the waiting just as success does.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { isSupportedLocale } from '../configuration/index.ts'
import { addMissingNamespaces, type CatalogNamespace } from './catalogs.ts'

/** Whether these catalogues are there, or loading them has ended without them. */
export function useNamespacesReady(namespaces: readonly CatalogNamespace[]): boolean {
  const { i18n } = useTranslation()
  const language = i18n.language
  // The language is kept instead of a flag, so that a result for the previous language does not
  // count after a change.
  const [settledLanguage, setSettledLanguage] = useState<string>()
  const isPresent = namespaces.every((namespace) => i18n.hasResourceBundle(language, namespace))
  // Callers may pass a new array on each render; the joined text stays equal and does not restart
  // the effect.
  const list = namespaces.join()

  useEffect(() => {
    if (isPresent || !isSupportedLocale(language)) return undefined
    // Cleared by the cleanup, so a late answer for an earlier language or list changes no state.
    let isCurrent = true
    const settle = () => isCurrent && setSettledLanguage(language)
    addMissingNamespaces(i18n, language, list.split(',') as CatalogNamespace[]).then(
      settle,
      (error: unknown) => {
        console.error('Could not load the translations of the error page', error)
        settle()
      },
    )
    return () => {
      isCurrent = false
    }
  }, [i18n, isPresent, language, list])

  return isPresent || settledLanguage === language
}
