/*
 * Runs the exchange against a real XMLHttpRequest to pin down which outcomes resolve as an answer
 * and which reject. The requests share one builder, whose body of 100,000 bytes gives the upload
 * progress something to report.
 */
import { expect, test } from 'vitest'

import { exchangeWithStorage } from './storage-exchange.ts'

const request = (signal: AbortSignal, sent: number[] = []) => ({
  method: 'PUT',
  url: '/storage/session',
  headers: { 'content-range': 'bytes 0-99999/100000' },
  body: new Blob([new Uint8Array(100_000)]),
  signal,
  onSent: (bytes: number) => sent.push(bytes),
})

test('hands every status on as an answer and hears the progress of its body', async () => {
  const sent: number[] = []
  const answer = await exchangeWithStorage(request(new AbortController().signal, sent))
  // Whatever status the test server gives will do; what matters is that the promise resolves.
  expect(answer.status).toBeGreaterThanOrEqual(200)
  expect(answer).toMatchObject({ location: null, range: null })
  expect(sent.at(-1)).toBe(100_000)
})

test('fails with the reason of an abort, and without an answer', async () => {
  const leaving = new AbortController()
  const exchange = exchangeWithStorage(request(leaving.signal))
  // The first exchange is aborted in flight through its listener; the second gets a signal that is
  // already aborted and fails before a request is opened.
  leaving.abort(new Error('The user left'))
  await expect(exchange).rejects.toThrow('The user left')
  await expect(exchangeWithStorage(request(leaving.signal))).rejects.toThrow('The user left')

  const nowhere = { ...request(new AbortController().signal), url: 'http://127.0.0.1:1/' }
  await expect(exchangeWithStorage(nowhere)).rejects.toThrow('Storage gave no answer')
})
