import { inspect } from 'node:util'

import { expect, test, vi } from 'vitest'

import { toApiError } from './api-error.ts'
import { createSetCookieCollector } from './cookie-store.ts'
import { createDomain } from './domain.ts'
import { accessTokenOf } from './testing/access-tokens.ts'
import { type Script, startScriptedService } from './testing/scripted-service.ts'

const SESSION = { t: 't1', accessToken: 'access1', refreshToken: 'refresh1' }
const COOKIES = 't=t1; access_token=access1; refresh_token=refresh1'

/** A service that accepts only the newest access token and each refresh token once. */
function rotatingScript({
  beforeTokens,
}: { beforeTokens?: () => void | Promise<void> } = {}): Script {
  let generation = 1
  return async ({ path, headers, body }) => {
    if (path === 'authentication/logout') return { status: 204 }
    if (path === 'authentication/token') {
      await beforeTokens?.()
      const { code } = body as { code: string }
      if (code !== `refresh${generation}`) return { status: 401 }
      generation += 1
      const session = {
        accessToken: `access${generation}`,
        refreshToken: `refresh${generation}`,
      }
      return { body: { t: `t${generation}`, session } }
    }
    const isAccepted = generation > 1 && headers.authorization === `Bearer access${generation}`
    return isAccepted ? { body: { balance: 0 } } : { status: 401 }
  }
}

const tokenRequests = (requests: { path: string }[]) =>
  requests.filter(({ path }) => path === 'authentication/token')

test('one refresh serves every request that was refused, and each repeats itself once', async () => {
  await using service = await startScriptedService(rotatingScript())
  const cookie = createSetCookieCollector(COOKIES)
  const { api } = createDomain({ config: service.config, cookie })

  const answers = await Promise.all(
    ['projects', 'credits', 'folders'].map((path) => api.http.get(path)),
  )

  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200])
  expect(tokenRequests(service.requests)).toMatchObject([
    { body: { clientId: 'web-client', grantType: 'REFRESH_TOKEN', code: 'refresh1' } },
  ])
  expect(service.requests).toHaveLength(7)
  expect(cookie.get('refresh_token')).toBe('refresh2')
})

const endedToken = accessTokenOf({ iat: 0, exp: 900 })
const ENDED_COOKIES = COOKIES.replace('access1', endedToken)

test('a session whose access token has ended is renewed before anything is asked', async () => {
  // The service's clock stands an hour behind, so that its new token looks ended here too.
  const iat = Math.floor(Date.now() / 1_000) - 3_600
  const accessToken = accessTokenOf({ iat, exp: iat + 900 })
  await using service = await startScriptedService(({ path, headers }) => {
    if (path === 'authentication/token') {
      return { body: { t: 't2', session: { accessToken, refreshToken: 'refresh2' } } }
    }
    return { status: headers.authorization === `Bearer ${accessToken}` ? 200 : 401 }
  })
  const { api } = createDomain({ config: service.config, cookieHeader: ENDED_COOKIES })

  await Promise.all(['projects', 'credits'].map((path) => api.http.get(path)))
  await api.http.get('folders')

  const [first, ...others] = service.requests.map(({ path }) => path)
  expect(first).toBe('authentication/token')
  expect(others.toSorted()).toEqual(['credits', 'folders', 'projects'])
})

test('a renewal ahead of time that gets no answer holds nothing up', async () => {
  await using service = await startScriptedService(({ path }) =>
    path === 'authentication/token' ? undefined : {},
  )
  const { api } = createDomain({ config: service.config, cookieHeader: ENDED_COOKIES })
  expect(await api.http.get('projects')).toMatchObject({ status: 200 })
  expect(service.requests.at(-1)?.headers.authorization).toBe(`Bearer ${endedToken}`)
})

test('clients that hold the same session renew it together', async () => {
  await using service = await startScriptedService(rotatingScript())
  const cookie = createSetCookieCollector(COOKIES)
  const onSessionRejected = vi.fn()
  const domains = [1, 2].map(() =>
    createDomain({ config: service.config, cookie, callbacks: { onSessionRejected } }),
  )

  await Promise.all(domains.map(({ api }) => api.http.get('projects')))

  expect(tokenRequests(service.requests)).toHaveLength(1)
  expect(onSessionRejected).not.toHaveBeenCalled()
  expect(cookie.get('refresh_token')).toBe('refresh2')
})

test('a refusal of tokens that were replaced meanwhile leaves the new session alone', async () => {
  const cookie = createSetCookieCollector(COOKIES)
  await using service = await startScriptedService(({ path, headers }) => {
    if (path !== 'authentication/token') {
      return { status: headers.authorization === 'Bearer access9' ? 200 : 401 }
    }
    cookie.set('t', 't9')
    cookie.set('access_token', 'access9')
    cookie.set('refresh_token', 'refresh9')
    return { status: 401 }
  })
  const onSessionRejected = vi.fn()
  const { api } = createDomain({ config: service.config, cookie, callbacks: { onSessionRejected } })

  expect(await api.http.get('projects')).toMatchObject({ status: 200 })
  expect(onSessionRejected).not.toHaveBeenCalled()
  expect(cookie.get('refresh_token')).toBe('refresh9')
})

test('a refresh that ends after the sign-out signs nobody in again', async () => {
  const cookie = createSetCookieCollector(COOKIES)
  await using service = await startScriptedService(
    rotatingScript({ beforeTokens: () => domain.getSessionContext().remove() }),
  )
  const domain = createDomain({ config: service.config, cookie })

  await expect(domain.api.http.get('projects')).rejects.toMatchObject({ status: 401 })
  expect(domain.getSessionContext().fetchMe()).toBeNull()
})

test('a refused refresh ends the session once and fails every waiting request', async () => {
  await using service = await startScriptedService(() => ({ status: 401 }))
  const cookie = createSetCookieCollector(`${COOKIES}; locale=fr`)
  const onSessionRejected = vi.fn()
  const { api } = createDomain({ config: service.config, cookie, callbacks: { onSessionRejected } })

  const outcomes = await Promise.allSettled([
    api.http.get('projects'),
    api.http.get('credits'),
    api.openStream('users/me/events'),
  ])

  const refusal = { reason: { name: 'ApiError', status: 401 } }
  expect(outcomes).toMatchObject([refusal, refusal, refusal])
  expect(onSessionRejected).toHaveBeenCalledOnce()
  expect([...cookie.getAll().keys()]).toEqual(['locale'])
})

test.each([
  { answer: { status: 503 }, error: { status: 503, code: 'http.503' } },
  {
    answer: { body: { session: { accessToken: 'a', refreshToken: 'r' } } },
    error: { status: 0, code: 'network' },
  },
])('a refresh that fails otherwise keeps the session: $error', async ({ answer, error }) => {
  await using service = await startScriptedService(({ path }) =>
    path === 'authentication/token' ? answer : { status: 401 },
  )
  const domain = createDomain({ config: service.config, cookieHeader: COOKIES })

  await expect(domain.api.http.get('projects')).rejects.toMatchObject(error)
  expect(domain.getSessionContext().fetchMe()).toEqual(SESSION)
})

test('half a session counts as none', async () => {
  await using service = await startScriptedService(() => ({ status: 401 }))
  const domain = createDomain({
    config: service.config,
    cookieHeader: 'access_token=access1; refresh_token=refresh1',
  })
  const session = domain.getSessionContext()

  expect(session.fetchMe()).toBeNull()
  await expect(domain.api.http.get('projects')).rejects.toMatchObject({ status: 401 })
  expect(service.requests).toHaveLength(1)
  session.create({ ...SESSION, t: '' })
  expect(session.fetchMe()).toBeNull()
})

test('a failed logout signs out here, and its error tells no secret', async () => {
  await using service = await startScriptedService(() => ({ status: 500, body: 'Sorry' }))
  const session = createDomain({
    config: service.config,
    cookieHeader: COOKIES,
  }).getSessionContext()

  const failure = await session.remove().catch((error: unknown) => error)

  expect(service.requests).toMatchObject([{ body: { token: 'refresh1' } }])
  expect(session.fetchMe()).toBeNull()
  expect(inspect([failure, toApiError(failure)], { depth: 9 })).not.toContain('refresh1')
})
