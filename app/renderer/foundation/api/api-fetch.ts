import type { Session } from '@kavrix/service-records'

import type { AppConfig } from '../configuration/index.ts'
import { isDueForRenewal } from './access-token.ts'
import type { ApiError } from './api-error.ts'
import type { CookieStore } from './cookie-store.ts'
import { fetchOnce, type HttpRequest, queryTextOf } from './http-client.ts'
import type { SessionRefresher } from './session-refresher.ts'

export type ApiCollaborators = {
  config: AppConfig
  refresher: SessionRefresher
  cookie: CookieStore
}

/**
 * Sends requests to the service as the signed-in user. A session that ends is renewed first; after a
 * refusal it is renewed and the request repeated once. The answer comes back unread, whatever its
 * status.
 */
export function createApiFetch({
  config,
  refresher,
  cookie,
}: ApiCollaborators): (request: HttpRequest) => Promise<Response> {
  const apiBase = config.API_BASE.replace(/\/+$/, '')

  function send(request: HttpRequest, session: Session | null): Promise<Response> {
    const query = [
      queryTextOf(request.query ?? {}),
      queryTextOf({ kavrixHack: cookie.get(config.HACK_COOKIE_NAME) || undefined }),
    ].filter((text) => text !== '')
    const url = [`${apiBase}/${request.path}`, query.join('&')]
      .filter((text) => text !== '')
      .join('?')
    return fetchOnce(url, { ...request, headers: withBearer(request.headers, session) })
  }

  /** Renewing in time spares all requests of that moment a refusal. */
  async function sessionInTime(): Promise<Session | null> {
    const session = refresher.currentSession()
    if (!session || !isDueForRenewal(session.accessToken)) return session
    await refresher.refresh(session).catch((error: ApiError) => {
      // Without an answer to the renewal, the old token may still do.
      if (error.isUnauthorized) throw error
    })
    return refresher.currentSession()
  }

  return async (request) => {
    const session = await sessionInTime()
    const answer = await send(request, session)
    const current = refresher.currentSession()
    if (answer.status !== 401 || !current) return answer
    await answer.body?.cancel()
    // Another request may have renewed the session while this one was on its way.
    if (current.accessToken === session?.accessToken) await refresher.refresh(current)
    return send(request, refresher.currentSession())
  }
}

function withBearer(
  headers: HttpRequest['headers'] = {},
  session: Session | null,
): Record<string, string> {
  const others = Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'authorization')
  return {
    ...Object.fromEntries(others),
    ...(session && { authorization: `Bearer ${session.accessToken}` }),
  }
}
