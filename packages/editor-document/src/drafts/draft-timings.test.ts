/*
 * Checks the timing rules of the drafts with fixed numbers: when a session is renewed, how long a
 * failed upload waits and which bodies fit a last request. No clock runs, since the current time
 * is handed in.
 */
import { expect, test } from 'vitest'

import { draftRenewalDelay, draftRetryDelay, fitsKeepaliveBody } from './index.ts'

const RECEIVED_AT = Date.UTC(2020, 5, 1)

const delayOf = (issuedAt: string | undefined, servedAt: string | null, expiresAt: string) => {
  const upload = { url: '', method: 'PUT', headers: {}, issuedAt, expiresAt }
  return draftRenewalDelay({ upload, servedAt, receivedAt: RECEIVED_AT }, RECEIVED_AT + 1_000)
}

// Ten minutes give 0.75 * 600,000 - 1,000 = 449,000 ms. Twenty seconds give 14,000, which is
// raised to 30,000.
test.each([
  // This computer's clock is years behind, which must not matter.
  ['a target of ten minutes', '2026-01-01T10:00:00Z', null, '2026-01-01T10:10:00Z', 449_000],
  [
    'told by the Date header',
    undefined,
    'Thu, 01 Jan 2026 10:00:00 GMT',
    '2026-01-01T10:10:00Z',
    449_000,
  ],
  ['a target of seconds', '2026-01-01T10:00:00Z', null, '2026-01-01T10:00:20Z', 30_000],
  ['a target of years', '2026-01-01T10:00:00Z', null, '2036-01-01T10:00:00Z', 2_147_483_647],
  ['a date that cannot be read', 'yesterday', null, '2026-01-01T10:10:00Z', 30_000],
])('the renewal of %s is due in time', (_, issuedAt, servedAt, expiresAt, delayMs) => {
  expect(delayOf(issuedAt, servedAt, expiresAt)).toBe(delayMs)
})

test('a last request is measured in bytes', () => {
  expect(fitsKeepaliveBody('a'.repeat(65_536))).toBe(true)
  // 32,769 characters of two bytes make 65,538 bytes, over the limit although the length is under
  // it.
  expect(fitsKeepaliveBody('é'.repeat(32_769))).toBe(false)
})

test('retries wait twice as long each time, and never longer than half a minute', () => {
  const delaysS = [1, 2, 5, 6, 60].map((failures) => draftRetryDelay(failures) / 1_000)
  expect(delaysS).toEqual([1, 2, 16, 30, 30])
})
