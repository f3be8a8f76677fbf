/*
 * Checks two rules around signing in: which email addresses count as internal, and when the
 * address loses its session tokens. The page is a plain object, so no browser is needed.
 */
import { expect, test } from 'vitest'

import { clearHandoffTokensFromUrl } from './handoff-address.ts'
import { isInternalAccount } from './internal-account.ts'

test.each([
  ['  Ada@Kavrix.example ', true],
  ['ada@elsewhere.example', false],
  ['', false],
  [null, false],
])('the address %j belongs to an internal account: %s', (email, isInternal) => {
  expect(isInternalAccount(email, ['@kavrix.example'])).toBe(isInternal)
})

// Path and query survive while the fragment goes. A fragment without a token name, such as
// '#section', and a path outside the handoff leave the address alone.
test.each([
  ['https://relay.example', '/auth/handoff', '#accessToken=a', '/auth/handoff?x=1'],
  ['https://relay.example', '/es/auth/handoff/', '#t=a', '/es/auth/handoff/?x=1'],
  ['https://relay.example', '/auth/handoff', '#section', undefined],
  ['https://relay.example', '/home', '#t=a', undefined],
  ['', '/auth/handoff', '#t=a', undefined],
])('with the relay %j the address %s%s becomes %s', (relay, pathname, hash, expected) => {
  let replaced: unknown
  const history = { state: 'kept', replaceState: (...call: unknown[]) => void (replaced = call) }
  const page = { location: { pathname, search: '?x=1', hash }, history } as unknown as Window
  clearHandoffTokensFromUrl(page, relay)
  // For an expected undefined this checks that replaceState was not called at all.
  expect(replaced).toEqual(expected && ['kept', '', expected])
})
