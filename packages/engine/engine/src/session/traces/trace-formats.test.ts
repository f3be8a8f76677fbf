/*
 * Checks the trace helpers against fixed results: gzip framing that zlib can read back, the time
 * prefix of session ids, and the names drawn from user agents and client hints.
 */
import { randomBytes } from 'node:crypto'
import { gunzipSync } from 'node:zlib'

import { expect, test } from 'vitest'

import { gzipStored } from './gzip-stored.ts'
import { uuidV7 } from './identifiers.ts'
import { browserOf, deviceOf, systemOf } from './user-agent.ts'

// Framing costs 18 bytes for header and trailer plus 5 for each stored block. A block holds at
// most 65,535 bytes, so 65,536 need two: 65,536 + 18 + 10 = 65,564.
test.each([
  [0, 23],
  [3, 26],
  [65_535, 65_558],
  [65_536, 65_564],
])('%i bytes make a gzip member of %i that zlib reads', (length, memberLength) => {
  const data = randomBytes(length)
  const member = gzipStored(data)
  expect(member.length).toBe(memberLength)
  expect(gunzipSync(member).equals(data)).toBe(true)
})

test('a session id begins with its time', () => {
  expect(uuidV7(1_700_000_000_000)).toMatch(/^018bcfe5-6800-7\w{3}-[89ab]\w{3}-\w{12}$/)
})

/**
 * The decoy and Chromium come first, so Edge is found only if both are passed over.
 */
const brands = ['Not/A)Brand', 'Chromium', 'Microsoft Edge'].map((brand) => ({
  brand,
  version: '9',
}))

test.each([
  ['Linux; Android 14) Chrome/120.0 Safari/537', 5, undefined, 'Chrome, Android 14, tablet'],
  [
    'iPhone; CPU iPhone OS 17_2 like Mac OS X) Version/17 Mobile Safari',
    5,
    undefined,
    'Safari, iOS 17.2, mobile',
  ],
  [
    'Windows NT 10.0',
    0,
    { platform: 'Windows', platformVersion: '15.0', fullVersionList: brands },
    'Edge, Windows 11, desktop',
  ],
])('%s is recognised', (userAgent, maxTouchPoints, hints, expected) => {
  const agent = { userAgent, maxTouchPoints, hints }
  const { name, version } = systemOf(agent)
  expect(`${browserOf(agent).name}, ${name} ${version}, ${deviceOf(agent).class}`).toBe(expected)
})
