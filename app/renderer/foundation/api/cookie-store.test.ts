/*
 * Checks the parsing of a Cookie header and the two stores that work without a document: the
 * collector of Set-Cookie lines and the desktop store over a `Storage`.
 */
import { expect, test } from 'vitest'

import {
  createDesktopCookieStore,
  createSetCookieCollector,
  parseCookieHeader,
} from './cookie-store.ts'

test('reads a Cookie header as browsers write it', () => {
  // The first `t` wins, `flag` and the nameless piece are dropped, `50%` stays as it is because it
  // cannot be decoded, and `a=b` is cut at its first equals sign only.
  const header = 'price=%E2%82%AC5; flag; t=first; t=second; broken=50%; =nameless; pair=a=b'
  expect(Object.fromEntries(parseCookieHeader(header))).toEqual({
    price: '€5',
    t: 'first',
    broken: '50%',
    pair: 'a=b',
  })
})

test('collects the latest line of each cookie', () => {
  const cookies = createSetCookieCollector('locale=en')
  cookies.set('locale', 'fr', { path: '/', maxAge: 60 })
  cookies.set('theme', 'dark & light')
  cookies.remove('locale', { path: '/' })

  expect(cookies.get('locale')).toBeUndefined()
  // Removing replaces the line that set `fr`, and the Map keeps `locale` in its first place.
  expect(cookies.setCookieHeaders()).toEqual([
    'locale=; Path=/; Max-Age=0',
    'theme=dark%20%26%20light',
  ])
})

test('the desktop store shares its storage with others', () => {
  const items = new Map([['theme', 'dark']])
  // A small `Storage` over a Map, whose content the test can look at directly.
  const storage: Storage = {
    get length() {
      return items.size
    },
    key: (index) => [...items.keys()][index] ?? null,
    getItem: (key) => items.get(key) ?? null,
    setItem: (key, value) => void items.set(key, value),
    removeItem: (key) => void items.delete(key),
    clear: () => items.clear(),
  }
  const cookies = createDesktopCookieStore(storage)
  cookies.set('t', 'one')
  cookies.set('locale', 'es')
  cookies.remove('t')

  expect([...cookies.getAll()]).toEqual([['locale', 'es']])
  // The foreign key `theme` survives and is absent from `getAll`, since it lacks the prefix.
  expect([...items.keys()]).toEqual(['theme', 'kavrix.cookie.locale'])
})
