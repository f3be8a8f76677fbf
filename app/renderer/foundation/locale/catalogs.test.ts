/*
 * Checks how catalogues are loaded and whether the JSON files themselves agree. The loading tests
 * pass in their own load function, so nothing is fetched; one of them goes through the shared
 * instance and the route table, as a real screen does. The other tests read the locale folders
 * from disk and flatten each catalogue to a map from dotted key to text, which makes languages
 * comparable.
 */
import { readdir, readFile } from 'node:fs/promises'

import { describe, expect, test, vi } from 'vitest'

import { SUPPORTED_LOCALES } from '../configuration/index.ts'
import { addMissingNamespaces, type Catalog, CATALOG_NAMESPACES } from './catalogs.ts'
import { loadRouteNamespaces, setRouteNamespaceTable } from './route-namespaces.ts'
import { createI18n, getI18n } from './translation-instance.ts'

describe('loading catalogues', () => {
  test('asks for each missing one once', async () => {
    const instance = createI18n('es')
    const load = vi.fn(async (_language: string, namespace: string) => ({
      seo: { title: namespace },
    }))
    await addMissingNamespaces(instance, 'es', ['common', 'common'], load)
    await addMissingNamespaces(instance, 'es', ['common', 'projects'], load)
    // The repeated 'common' is dropped within the first call, and the second call finds it already
    // added.
    expect(load.mock.calls.map(([, namespace]) => namespace)).toEqual(['common', 'projects'])
    expect(instance.t('projects:seo.title')).toBe('projects')
  })

  test('adds none when one is missing', async () => {
    const instance = createI18n('es')
    const load = async (_language: string, namespace: string) => {
      if (namespace === 'home') throw new Error('gone')
      return {}
    }
    await expect(addMissingNamespaces(instance, 'es', ['common', 'home'], load)).rejects.toThrow()
    // The catalogue that did load is held back too, because adding starts only after all loads
    // have succeeded.
    expect(instance.hasResourceBundle('es', 'common')).toBe(false)
  })
})

test('a screen whose texts are missing in its language shows them in English', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The shared instance has to exist before the load, since loadNamespaces does nothing without
  // one.
  const { t } = getI18n('fr')
  setRouteNamespaceTable({ home: ['common', 'projects'] })
  await loadRouteNamespaces({ pattern: '/home' }, async (language, namespace) => {
    if (language === 'fr' && namespace === 'projects') throw new Error('gone')
    return { seo: { title: `${language} ${namespace}` } }
  })
  // French 'common' could be loaded, yet it shows in English as well: the failure of 'projects'
  // kept both out, and the second attempt added both in English.
  expect([t('common:seo.title'), t('projects:seo.title')]).toEqual(['en common', 'en projects'])
  // One message, for the French attempt; the English one succeeds.
  expect(logged).toHaveBeenCalledOnce()
  logged.mockRestore()
})

describe('the texts of the page', () => {
  test.each(CATALOG_NAMESPACES)('%s says the same things in every language', async (namespace) => {
    // The first supported locale serves as the English reference, so the order of
    // SUPPORTED_LOCALES matters here.
    const [english, ...others] = await Promise.all(
      SUPPORTED_LOCALES.map(async (locale) => ({
        locale,
        texts: textsOf(await readCatalog(locale, namespace)),
      })),
    )
    for (const { locale, texts } of others) {
      expect([...texts.keys()].sort(), locale).toEqual([...english!.texts.keys()].sort())
      for (const [key, text] of texts) {
        expect(text, `${locale} ${key}`).not.toBe('')
        // A translation may move or repeat a placeholder, but may neither lose nor invent one.
        expect(namesIn(text), `${locale} ${key}`).toEqual(namesIn(english!.texts.get(key)!))
      }
    }
  })

  test('begin no line with a mark that French sets apart', async () => {
    for (const namespace of CATALOG_NAMESPACES) {
      for (const text of textsOf(await readCatalog('fr', namespace)).values()) {
        // An ordinary space in these places would allow a line break there. A no-break space does
        // not match and passes.
        expect(text).not.toMatch(/ [:;!?»%]|« /)
      }
    }
  })

  test('lie in files that the page knows', async () => {
    const files = await readdir(localeFolder('en'))
    // A JSON file without an entry in the list fails here, and so does an entry without its file.
    expect(files.sort()).toEqual(CATALOG_NAMESPACES.map((name) => `${name}.json`).sort())
  })
})

function localeFolder(locale: string): URL {
  return new URL(`../../locales/${locale}/`, import.meta.url)
}

async function readCatalog(locale: string, namespace: string): Promise<Catalog> {
  return JSON.parse(await readFile(new URL(`${namespace}.json`, localeFolder(locale)), 'utf8'))
}

/** By key without its plural ending: languages differ in how many plural forms they have. */
function textsOf(catalog: Catalog, path: readonly string[] = []): Map<string, string> {
  // The nested call gets the path so far, so its entries come back with their full keys and need
  // no prefix here.
  const texts = Object.entries(catalog).flatMap(([key, value]) => {
    const place = [...path, key]
    if (typeof value !== 'string') return [...textsOf(value, place)]
    // 'items_many' turns into 'items_other', a form that English has as well. When a catalogue
    // holds both, they share one entry in the map and the later one stays.
    return [[place.join('.').replace(/_many$/, '_other'), value] as const]
  })
  return new Map(texts)
}

/** The placeholders and markup tags that a translation has to keep. */
function namesIn(text: string): string[] {
  // '{{ count }} <b>new</b>' yields '{{count', '<b' and '</b' once the spaces are gone; attributes
  // and closing braces are not compared.
  const names = text.match(/\{\{\s*\w+|<\/?\w+/g) ?? []
  return [...new Set(names.map((name) => name.replace(/\s/g, '')))].sort()
}
