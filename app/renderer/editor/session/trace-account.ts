/*
 * Gives the session trace its base address, bearer header and user id, read anew from the current
 * access token at each call.
 */
import type { TraceAccount } from '@kavrix/engine/session'

import { claimsOf, type Domain } from '../../foundation/api/index.ts'

export function traceAccountOf(domain: Domain): TraceAccount {
  return {
    credentials() {
      const accessToken = domain.getSessionContext().fetchMe()?.accessToken
      const userId = accessToken && claimsOf(accessToken).sub
      // Without a token, or with no usable subject in it, there are no credentials.
      if (typeof userId !== 'string' || userId === '') return undefined
      const base = domain.config.ENGINE_SESSIONS_URL
      return { base, authorization: `Bearer ${accessToken}`, userId }
    },
    // Any request of the API client renews tokens that have expired.
    renew: () => domain.getUsersContext().me(),
  }
}
