/*
 * Checks when an access token counts as due for renewal, both for one whose arrival was noted and
 * for one known only by its own claims. Times are passed in, so no test waits.
 */
import { expect, test } from 'vitest'

import { isDueForRenewal, noteArrival } from './access-token.ts'
import { accessTokenOf } from './testing/access-tokens.ts'

const MINUTE_MS = 60_000

test('a token is due shortly before the end of its life, which begins with its arrival', () => {
  // By the clock of this computer it has ended long ago.
  const token = accessTokenOf({ iat: 0, exp: 15 * 60 })
  const arrival = Date.now()
  noteArrival(token, arrival)
  // Nine tenths of 15 minutes are 13.5, so minute 13 is too early and minute 14 is due.
  expect(isDueForRenewal(token, arrival + 13 * MINUTE_MS)).toBe(false)
  expect(isDueForRenewal(token, arrival + 14 * MINUTE_MS)).toBe(true)
})

test('a token of an earlier start is due at its end, one that tells no end never', () => {
  const token = accessTokenOf({ exp: 600 })
  expect(isDueForRenewal(token, 9 * MINUTE_MS)).toBe(false)
  expect(isDueForRenewal(token, 10 * MINUTE_MS)).toBe(true)
  for (const silent of ['opaque', 'a.b.c', accessTokenOf(null)]) {
    expect(isDueForRenewal(silent)).toBe(false)
    noteArrival(silent)
    // Without a readable end the time of renewal is NaN, and no comparison with NaN is true, not
    // even for Infinity.
    expect(isDueForRenewal(silent, Infinity)).toBe(false)
  }
})
