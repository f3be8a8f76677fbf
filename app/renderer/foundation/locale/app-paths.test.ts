/*
 * Covers how paths are built, how a language prefix is added and removed, and how the page's
 * language is chosen and carried across a restart. English is the language without a prefix.
 */
import { expect, test } from 'vitest'

import { appPath, localizePath, stripLocalePrefix } from './app-paths.ts'
import { restartIn, supportedLocaleOf, takeChosenLocale } from './preferred-locale.ts'

test('paths of the desktop application carry no language', () => {
  expect(appPath('index')).toBe('/')
  expect(appPath('conversationResults', { conversationId: 'c1' }, 'es')).toBe(
    '/assistant/c1/results',
  )
  // @ts-expect-error a pattern's parameters are required
  expect(() => appPath('project', {})).toThrow('projectId')
})

test.each([
  ['en', '/', '/'],
  ['fr', '/', '/fr'],
  ['fr', '/projects', '/fr/projects'],
] as const)('in %s the path %s reads %s', (locale, path, localized) => {
  expect(localizePath(locale, path)).toBe(localized)
  expect(stripLocalePrefix(localized)).toBe(path)
})

// The path begins with the letters "es" and also ends in a segment "es", yet neither may be
// stripped.
test('only a whole first segment counts as a language', () => {
  expect(stripLocalePrefix('/essays/es')).toBe('/essays/es')
})

// Unsupported German is passed over, a region such as BR is ignored, case does not matter, and
// English is the fallback.
test.each([
  [['de-DE', 'pt-BR', 'en'], 'pt'],
  [['de'], 'en'],
  [['IT', 'en'], 'it'],
])('of the languages %j the page speaks %s', (languages, locale) => {
  expect(supportedLocaleOf(languages)).toBe(locale)
})

test('another language is in the address that the page starts again at, and is taken from it once', () => {
  const location = {
    href: 'https://kavrix.test/editor/clip?tool=text#top',
    replace: (address: URL) => void (location.href = address.href),
  }
  // Writes to the same fake address, so the second call sees what the first left behind.
  const replaceState = (_state: null, _title: '', address: URL) => location.replace(address)
  const page = { location, history: { state: null, replaceState } } as unknown as Window
  restartIn('fr', page)
  expect([takeChosenLocale(page), takeChosenLocale(page)]).toEqual(['fr', undefined])
  expect(location.href).toBe('https://kavrix.test/editor/clip?tool=text#top')
})
