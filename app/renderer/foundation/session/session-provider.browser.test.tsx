import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { useEffect } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'

import { type Domain, DomainProvider, type Session, type User } from '../api/index.ts'
import {
  SessionProvider,
  type SessionValue,
  useSession,
  useUser,
  type UserValue,
} from './session-provider.tsx'

/**
 * The tokens differ by name, so each account gets its own entry in the query cache.
 */
const session = (name: string): Session => ({
  t: name,
  accessToken: `${name}-access`,
  refreshToken: `${name}-refresh`,
})

let root: Root
let cache: QueryClient
let seen: { session: SessionValue; user: UserValue }
let stored: Session | null
let askedUsers: number
let finishLogout: (failure?: Error) => void

const domain = {
  collectionCursors: new Map(),
  catalogCursors: new Map(),
  getSessionContext: () => ({
    createSocialSession: async ({ token }: { token: string }) => {
      stored = session(token)
      return stored
    },
    remove: () => {
      // The stored session goes at once, while the promise stays open until finishLogout settles
      // it.
      stored = null
      return new Promise<void>((resolve, reject) => {
        finishLogout = (failure) => (failure ? reject(failure) : resolve())
      })
    },
  }),
  getUsersContext: () => ({
    me: async () => {
      // Counts the requests, so a test can tell a cached user from one that was fetched again.
      askedUsers += 1
      return { id: stored?.t, username: stored?.t } as User
    },
  }),
} as unknown as Domain

function Probe() {
  const values = { session: useSession(), user: useUser() }
  // The effect runs after the commit, so a test sees only values that were really rendered.
  useEffect(() => {
    seen = values
  })
  return null
}

function start(initialSession: Session | null): void {
  stored = initialSession
  root.render(
    <QueryClientProvider client={cache}>
      <DomainProvider domain={domain}>
        <SessionProvider initialSession={initialSession} initialUser={null} country="PT">
          <Probe />
        </SessionProvider>
      </DomainProvider>
    </QueryClientProvider>,
  )
}

beforeEach(() => {
  // A new cache for each test, so that no user or count carries over.
  cache = new QueryClient()
  askedUsers = 0
  root = createRoot(document.body.appendChild(document.createElement('div')))
})

afterEach(() => root.unmount())

test('without a session nobody is signed in and nobody is asked', async () => {
  start(null)
  // The probe may not have run yet, hence the optional access.
  await expect.poll(() => seen?.user.user).toBeNull()
  expect(seen.session.isAuthenticated).toBe(false)
  expect(seen.user.country).toBe('PT')
  // The user query is disabled without a session.
  expect(askedUsers).toBe(0)
})

test('the next account sees nothing of the last one, however slow its logout is', async () => {
  start(session('ada'))
  await expect.poll(() => seen.user.user?.id).toBe('ada')
  // Left here as traces of the first account, one in the query cache and one outside it.
  cache.setQueryData(['projects', 'list'], ['a project of Ada'])
  domain.collectionCursors.set('page', 'a cursor of Ada')

  // Not awaited, because the promise settles only after finishLogout further down.
  void seen.session.removeSession()
  await expect.poll(() => seen.session.isAuthenticated).toBe(false)
  expect(seen.user.user).toBeNull()
  expect(cache.getQueryData(['projects', 'list'])).toBeUndefined()
  expect(domain.collectionCursors.size).toBe(0)

  await seen.session.createSocialSession({ token: 'bob' })
  await expect.poll(() => seen.user.user?.id).toBe('bob')
  // The first logout fails only now, after the second account has signed in. The provider logs the
  // failure and must not touch the new session.
  finishLogout(new Error('The service is slow today'))
  await expect.poll(() => seen.session.isRecent).toBe(true)
  expect(stored?.t).toBe('bob')
  expect(seen.user.user?.id).toBe('bob')
})

test('changed fields of the user show at once', async () => {
  start(session('ada'))
  await expect.poll(() => seen.user.user?.id).toBe('ada')
  seen.user.updateUser({ username: 'Countess' })
  await expect.poll(() => seen.user.user?.username).toBe('Countess')
  // The change was written into the cache, so the one request from signing in stays the only one.
  expect(askedUsers).toBe(1)
})
