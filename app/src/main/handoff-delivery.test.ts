/*
 * Follows a sign-in code from the deep link that carries it to the page that receives it. The link
 * functions are checked on plain texts, the delivery with fake windows.
 */
import { expect, test } from 'vitest'

import { deepLinkIn, handoffCodeOf } from './deep-link.ts'
import { createHandoffDelivery } from './handoff-delivery.ts'
import { createFakePlatform } from './testing/fake-platform.ts'

// The first of two codes wins and is decoded, so 'a%2Bb' gives 'a+b'. The host of such a scheme
// keeps its case, so 'AUTH' does not match.
test.each([
  ['kavrix://auth?code=abc', 'abc'],
  ['kavrix://auth/?code=a%2Bb&code=second', 'a+b'],
  ['kavrix://AUTH?code=abc', undefined],
  ['kavrix://billing?code=abc', undefined],
  ['kavrix://auth?code=', undefined],
  ['kavrix://auth', undefined],
  ['https://auth?code=abc', undefined],
  ['kavrix://', undefined],
])('the link %s carries the code %s', (link, code) => {
  expect(handoffCodeOf(link)).toBe(code)
})

test('finds the link among the arguments of a start', () => {
  const argv = ['/usr/bin/kavrix', '--flag=kavrix://auth', 'kavrix://auth?code=1', 'kavrix://b']
  expect(deepLinkIn(argv)).toBe('kavrix://auth?code=1')
  expect(deepLinkIn(['/usr/bin/kavrix'])).toBeUndefined()
})

test('sends only the newest code, once, to a page that has loaded', async () => {
  const fake = createFakePlatform()
  const open = () => fake.platform.openWindow({} as never)
  const delivery = createHandoffDelivery()
  const [first, second] = [await open(), await open()]

  delivery.deliver('old')
  delivery.attach(first.contents)
  delivery.deliver('new')
  expect(fake.windows[0]?.sent).toEqual([])
  fake.windows[0]?.finishLoading()
  // Loading again must not send the code a second time.
  fake.windows[0]?.finishLoading()
  expect(fake.windows[0]?.sent).toEqual([{ channel: 'auth:handoff', payload: 'new' }])

  fake.windows[0]?.destroy()
  // With its window destroyed, the code waits for the next one attached.
  delivery.deliver('late')
  delivery.attach(second.contents)
  fake.windows[1]?.finishLoading()
  expect(fake.windows[0]?.sent).toHaveLength(1)
  expect(fake.windows[1]?.sent).toEqual([{ channel: 'auth:handoff', payload: 'late' }])
})
