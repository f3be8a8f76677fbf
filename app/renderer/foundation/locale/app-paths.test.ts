import { expect, test } from 'vitest'

import { appPath, localizePath, stripLocalePrefix } from './app-paths.ts'
import { supportedLocaleOf } from './preferred-locale.ts'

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

test('only a whole first segment counts as a language', () => {
  expect(stripLocalePrefix('/essays/es')).toBe('/essays/es')
})

test.each([
  [['de-DE', 'pt-BR', 'en'], 'pt'],
  [['de'], 'en'],
  [['IT', 'en'], 'it'],
])('of the languages %j the page speaks %s', (languages, locale) => {
  expect(supportedLocaleOf(languages)).toBe(locale)
})
