/*
 * Runs a whole domain against a scripted service and looks at both ends: the requests the service
 * received and the answers or errors the caller got. Plain requests and streams are tested side by
 * side, since both send through the same fetch but treat failures in their own way. Each test
 * starts its own service, which `await using` disposes of when the test ends.
 */
import { expect, test } from 'vitest'

import { ApiError, isNetworkFailure } from './api-error.ts'
import { createDomain } from './domain.ts'
import { type ScriptedAnswer, startScriptedService } from './testing/scripted-service.ts'

/**
 * The three values make a whole session; with one of them gone, requests go out without a bearer
 * token.
 */
const COOKIES = 't=t1; access_token=access1; refresh_token=refresh1'

test('every request carries the session and the administration value of the moment', async () => {
  await using service = await startScriptedService(() => ({ body: { isFine: true } }))
  const { api, cookie, getAdminContext } = createDomain({
    config: service.config,
    cookieHeader: COOKIES,
  })

  getAdminContext().setHack({ hack: 'a&b' })
  // The repeated `facet` must keep its order, the undefined `search` must vanish, and the caller's
  // own `Authorization` must give way to the token of the session.
  const answer = await api.http.get('catalog/palette', {
    query: [
      ['facet', 'group:warm'],
      ['facet', 'mood:calm'],
      ['search', undefined],
    ],
    headers: { Authorization: 'mine' },
  })
  await api.openStream('users/me/events')
  getAdminContext().clearHack()
  // Breaks up the session between two requests, which shows that cookies are read anew for each
  // request and not once when the domain is created.
  cookie.remove('t')
  await api.http.post('media/resolve', { keys: [] }, { query: { page: 0, search: null } })

  expect(answer).toMatchObject({ status: 200, data: { isFine: true } })
  expect(service.requests).toMatchObject([
    {
      path: 'catalog/palette?facet=group%3Awarm&facet=mood%3Acalm&kavrixHack=a%26b',
      headers: { authorization: 'Bearer access1' },
    },
    {
      path: 'users/me/events?kavrixHack=a%26b',
      headers: { authorization: 'Bearer access1', accept: 'text/event-stream' },
    },
    { path: 'media/resolve?page=0', body: { keys: [] } },
  ])
  // `toMatchObject` overlooks additional properties, so the missing header needs a check of its
  // own.
  expect(service.requests[2]?.headers).not.toHaveProperty('authorization')
})

const entry = { code: 'ProjectBusy', message: 'Busy', details: { since: 3 } }
/**
 * Pairs an answer with the error it must become; `undefined` stands for a request that gets no
 * answer. The cases cover a code taken from the first entry, a code of the body that wins over it,
 * a body that is not JSON, and one that breaks the schema.
 */
const refusals: [ScriptedAnswer | undefined, object][] = [
  [
    { status: 409, body: { errors: [entry] } },
    { status: 409, code: 'ProjectBusy', errors: [entry], isRetryable: false },
  ],
  [
    { status: 422, body: { code: 'Invalid', field: 'name', errors: [entry] } },
    { status: 422, code: 'Invalid', field: 'name', errors: [entry] },
  ],
  [
    { status: 502, body: '<html>Bad gateway</html>' },
    { status: 502, code: 'http.502', errors: [], isRetryable: true },
  ],
  [
    { status: 404, body: { code: 7, errors: 'none' } },
    { status: 404, code: 'http.404', errors: [], isRetryable: false },
  ],
  [{ status: 429 }, { status: 429, isRetryable: true }],
  [undefined, { status: 0, code: 'network', isRetryable: true }],
]

test.each(refusals)('an answer %o becomes the error %o', async (answer, error) => {
  await using service = await startScriptedService(() => answer)
  const { api } = createDomain({ config: service.config, cookieHeader: '' })

  const failures = [
    await api.http.get('projects').catch((failure: unknown) => failure),
    await api.openStream('users/me/events').catch((failure: unknown) => failure),
  ]

  expect(failures[0]).toBeInstanceOf(ApiError)
  expect(failures[0]).toMatchObject(error)
  // Only status 0 counts as a network failure; a 502 is still an answer.
  expect(isNetworkFailure(failures[0])).toBe(answer === undefined)
  expect(failures[1]).toBeInstanceOf(ApiError)
})

test('tells a request that ran out of time from one that was cancelled', async () => {
  // The promise never settles, so only the time-out or the abort can end these requests.
  await using service = await startScriptedService(() => new Promise(() => {}))
  const { api } = createDomain({ config: service.config, cookieHeader: '' })
  const leaving = new AbortController()

  // `allSettled` keeps all three rejections, where `Promise.all` would stop at the first.
  const outcomes = Promise.allSettled([
    api.http.get('projects', { timeoutMs: 20 }),
    api.http.get('projects', { signal: leaving.signal }),
    api.openStream('users/me/events', { signal: leaving.signal }),
  ])
  leaving.abort()

  // The HTTP client turns a cancelled request into an `ApiError`, while the stream opener hands on
  // the `AbortError` itself, so that its caller can tell leaving from failing.
  expect(await outcomes).toMatchObject([
    { reason: { name: 'ApiError', status: 0, code: 'timeout', isRetryable: true } },
    { reason: { name: 'ApiError', status: 0, code: 'network' } },
    { reason: { name: 'AbortError' } },
  ])
})
