/*
 * Obtains, keeps and drops the tokens of a session. Tokens come from the auth service through
 * requestTokens, whether for a sign-in, a media handoff or a refresh, and live in three cookies
 * that are written, read and removed together. Refreshes under way are shared across all contexts
 * of the page by a map outside the function. A refreshed session is stored only if the cookies
 * still hold the token it was made from.
 */
import {
  type GrantType,
  type Session,
  tokenAnswerSchema,
  type TokenRequest,
} from '@kavrix/service-records'

import type { AppConfig } from '../configuration/index.ts'
import { noteArrival } from './access-token.ts'
import { checkedBy } from './answer.ts'
import type { CookieStore } from './cookie-store.ts'
import type { HttpClient } from './http-client.ts'

const SESSION_COOKIE_MAX_AGE = 2_592_000

export type SocialSessionRequest = { token: string; grantType?: GrantType; clientId?: string }

export type SessionContext = ReturnType<typeof createSessionContext>

type SessionCollaborators = { config: AppConfig; fetcher: HttpClient; cookie: CookieStore }

// A refresh token is good for one use, and several clients of this page may hold the same one.
const refreshesInFlight = new Map<string, Promise<Session>>()

export function createSessionContext({ config, fetcher, cookie }: SessionCollaborators) {
  const names = {
    t: config.SESSION_TOKEN_COOKIE_NAME,
    accessToken: config.SESSION_ACCESS_TOKEN_COOKIE_NAME,
    refreshToken: config.SESSION_REFRESH_TOKEN_COOKIE_NAME,
  }

  // The answer is checked before its arrival is noted, so a malformed one leaves no trace. `t`
  // stands beside the session in the answer and is merged into it here.
  async function requestTokens(request: TokenRequest): Promise<Session> {
    const answer = await fetcher.post(`${config.AUTH_BASE_URL}/token`, request)
    const { t, session } = checkedBy(tokenAnswerSchema)(answer)
    noteArrival(session.accessToken)
    return { t, ...session }
  }

  function refreshTokens(refreshToken: string): Promise<Session> {
    const running = refreshesInFlight.get(refreshToken)
    if (running) return running
    // `finally` drops the entry after success and failure alike, so a failed refresh can be tried
    // again and the map does not grow.
    const started = requestTokens({
      clientId: config.GOOGLE_CLIENT_ID,
      grantType: 'REFRESH_TOKEN',
      code: refreshToken,
    }).finally(() => refreshesInFlight.delete(refreshToken))
    // No await stands between the lookup and this line, so two callers with the same token cannot
    // both start a refresh. The removal above runs later, once the request has settled.
    refreshesInFlight.set(refreshToken, started)
    return started
  }

  const context = {
    authBaseUrl: config.AUTH_BASE_URL,

    async createSocialSession({
      token,
      grantType = 'AUTHORIZATION_CODE',
      clientId = config.GOOGLE_CLIENT_ID,
    }: SocialSessionRequest): Promise<Session> {
      const session = await requestTokens({ clientId, grantType, code: token })
      // Reached only if the exchange succeeded; a failed sign-in leaves the existing cookies
      // alone.
      context.create(session)
      return session
    },

    redeemMediaHandoff: (code: string): Promise<Session> =>
      context.createSocialSession({ token: code, grantType: 'MEDIA_HANDOFF' }),

    create({ t, accessToken, refreshToken }: Session): void {
      // An incomplete session is ignored, and the cookies stay as they were instead of mixing the
      // tokens of two sessions.
      if (!t || !accessToken || !refreshToken) return
      const options = { path: '/', maxAge: SESSION_COOKIE_MAX_AGE }
      cookie.set(names.t, t, options)
      cookie.set(names.accessToken, accessToken, options)
      cookie.set(names.refreshToken, refreshToken, options)
    },

    /** Signs out here at once; only the service's part can fail. */
    async remove(): Promise<void> {
      // Read before the reset, which removes the cookie the logout request needs.
      const refreshToken = cookie.get(names.refreshToken)
      context.reset()
      if (refreshToken)
        await fetcher.post(`${config.AUTH_BASE_URL}/logout`, { token: refreshToken })
    },

    reset(): void {
      for (const name of [names.t, names.accessToken, names.refreshToken]) {
        // The path has to be the one the cookies were set with, or the browser would keep them.
        cookie.remove(name, { path: '/' })
      }
    },

    // Reads the cookies without asking the service, so tokens that have expired are returned as
    // well. One missing cookie is enough for null.
    fetchMe(): Session | null {
      const t = cookie.get(names.t)
      const accessToken = cookie.get(names.accessToken)
      const refreshToken = cookie.get(names.refreshToken)
      return t && accessToken && refreshToken ? { t, accessToken, refreshToken } : null
    },

    async refreshSession({ refreshToken }: Pick<Session, 'refreshToken'>): Promise<Session> {
      const session = await refreshTokens(refreshToken)
      // Whoever signed out or in meanwhile must not find the old account's tokens.
      if (cookie.get(names.refreshToken) === refreshToken) context.create(session)
      // Returned even when it was not stored. With two callers on one refresh, the first replaces
      // the cookie, the second finds another token there and skips the writing, and both get the
      // same session.
      return session
    },
  }
  return context
}
