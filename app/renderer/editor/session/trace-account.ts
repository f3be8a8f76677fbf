import type { TraceAccount } from '@kavrix/engine/session'

import type { Domain } from '../../foundation/api/index.ts'

function userIdOf(accessToken: string): string | undefined {
  try {
    const claims = (accessToken.split('.')[1] ?? '').replaceAll('-', '+').replaceAll('_', '/')
    const { sub } = JSON.parse(atob(claims)) as { sub?: unknown }
    return typeof sub === 'string' && sub !== '' ? sub : undefined
  } catch {
    return undefined
  }
}

export function traceAccountOf(domain: Domain): TraceAccount {
  return {
    credentials() {
      const accessToken = domain.getSessionContext().fetchMe()?.accessToken
      const userId = accessToken && userIdOf(accessToken)
      if (!userId) return undefined
      const base = domain.config.ENGINE_SESSIONS_URL
      return { base, authorization: `Bearer ${accessToken}`, userId }
    },
    // Any request of the API client renews tokens that have expired.
    renew: () => domain.getUsersContext().me(),
  }
}
