/*
 * Holds the signed-in session and its user for the whole page and offers them through two hooks.
 * The session lives in React state; the user comes from a query whose key contains the access
 * token, so a change of session leads to another entry. Signing in first asks the session context
 * and then updates the state. Signing out clears the state, the query cache and the cursors before
 * it waits for the service.
 */
import { googleLogout } from '@react-oauth/google'
import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query'
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react'
import { flushSync } from 'react-dom'

import {
  type Domain,
  domainLogger,
  type Session,
  type SocialSessionRequest,
  useDomain,
  type User,
} from '../api/index.ts'

/**
 * Only the beginning of the key: the provider appends the access token, or null without a session.
 */
export const USER_QUERY_KEY = ['auth', 'user'] as const

export type SessionValue = {
  isAuthenticated: boolean
  /** The person signed in since the page started. */
  isRecent: boolean
  session: Session | null
  googleOAuthClientFailed: boolean
  createSocialSession: (request: SocialSessionRequest) => Promise<Session>
  adoptSession: (session: Session) => void
  removeSession: () => Promise<void>
  setGoogleOAuthClientFailed: (hasFailed: boolean) => void
}

export type UserValue = {
  isLoading: boolean
  user: User | null
  /** The visitor's, as the first load reported it. */
  country?: string
  updateUser: (fields: Partial<User>) => void
}

export type SessionProviderProps = {
  initialSession: Session | null
  initialUser: User | null
  country?: string
  /** Called once the session has been removed. */
  onRemoveSession?: () => void
  children: ReactNode
}

/**
 * Two contexts, so that a change of the user does not render components again that only read the
 * session. The null default lets the hooks notice a missing provider.
 */
const SessionContext = createContext<SessionValue | null>(null)
const UserContext = createContext<UserValue | null>(null)

export function SessionProvider({
  initialSession,
  initialUser,
  country,
  onRemoveSession,
  children,
}: SessionProviderProps) {
  const { domain } = useDomain()
  const queryClient = useQueryClient()
  // Both values share one state, so no render sees a new session with the old isRecent. The
  // session that the page started with is not recent.
  const [{ session, isRecent }, setHeld] = useState({ session: initialSession, isRecent: false })
  const [googleOAuthClientFailed, setGoogleOAuthClientFailed] = useState(false)

  const sessionValue = useMemo<SessionValue>(() => {
    const hold = (next: Session) => setHeld({ session: next, isRecent: true })
    return {
      isAuthenticated: session !== null,
      isRecent,
      session,
      googleOAuthClientFailed,
      setGoogleOAuthClientFailed,
      createSocialSession: async (request) => {
        // A rejected request reaches the caller and leaves the held session as it was.
        const created = await domain.getSessionContext().createSocialSession(request)
        hold(created)
        return created
      },
      adoptSession: (adopted) => {
        // The session context gets the session before the state makes it visible to components.
        domain.getSessionContext().create(adopted)
        hold(adopted)
      },
      removeSession: async () => {
        try {
          // Started here but awaited last, so a slow service does not hold up signing out on this
          // page.
          const serviceLogout = domain.getSessionContext().remove()
          // First its pages go: they would hold the way to the start, or ask for what is forgotten.
          flushSync(() => setHeld({ session: null, isRecent: false }))
          // Everything from the start of the logout to here runs without an await, so no later
          // sign-in can have put anything into what is cleared.
          forgetAccount(domain, queryClient)
          onRemoveSession?.()
          googleLogout()
          await serviceLogout
        } catch (error) {
          // The promise resolves even when the service fails; by then the person is already signed
          // out on this page.
          domainLogger.error('Error removing session', error)
        }
      },
    }
  }, [domain, queryClient, session, isRecent, googleOAuthClientFailed, onRemoveSession])

  // The initial user belongs to the initial session alone. If it were passed on for the next
  // account, it would seed that account's query and, as the data does not go stale, remain there.
  const isInitialSession = session !== null && session.accessToken === initialSession?.accessToken
  const userValue = useUserValue(session, isInitialSession ? initialUser : null, country)

  return (
    <SessionContext value={sessionValue}>
      <UserContext value={userValue}>{children}</UserContext>
    </SessionContext>
  )
}

export function useSession(): SessionValue {
  const value = useContext(SessionContext)
  if (!value) throw new Error('useSession must be used within a SessionProvider')
  return value
}

export function useUser(): UserValue {
  const value = useContext(UserContext)
  if (!value) throw new Error('useUser must be used within a SessionProvider')
  return value
}

function useUserValue(
  session: Session | null,
  initialUser: User | null,
  country: string | undefined,
): UserValue {
  const { domain } = useDomain()
  const queryClient = useQueryClient()
  const accessToken = session?.accessToken ?? null
  const { data, isFetching } = useQuery({
    queryKey: [...USER_QUERY_KEY, accessToken],
    // With an infinite stale time a cached user is not fetched again by itself; later changes come
    // through updateUser.
    queryFn: () => domain.getUsersContext().me(),
    enabled: session !== null,
    staleTime: Infinity,
    initialData: initialUser ?? undefined,
  })

  return useMemo(
    () => ({
      isLoading: isFetching,
      user: (session && data) ?? null,
      country,
      updateUser: (fields) => {
        // Changes the cached copy only and sends nothing. When no user has been loaded, the
        // updater returns undefined and the cache stays as it is.
        queryClient.setQueryData<User>(
          [...USER_QUERY_KEY, accessToken],
          (user) => user && { ...user, ...fields },
        )
      },
    }),
    [queryClient, accessToken, session, data, country, isFetching],
  )
}

/** The next person on this page must find nothing of the last one's. */
function forgetAccount(domain: Domain, queryClient: QueryClient): void {
  // Cancelling has to come first: once the cache is cleared, it no longer knows the requests that
  // are still running.
  void queryClient.cancelQueries()
  queryClient.clear()
  // The cursors live on the domain object, where clearing the query cache does not reach them.
  domain.collectionCursors.clear()
  domain.catalogCursors.clear()
}
