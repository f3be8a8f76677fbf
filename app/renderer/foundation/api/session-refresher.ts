import type { Session } from '@kavrix/service-records'

import { type ApiError, toApiError } from './api-error.ts'
import type { SessionContext } from './session-context.ts'

export type SessionCallbacks = { onSessionRejected?: (error: ApiError) => void }

export type SessionRefresher = {
  currentSession: () => Session | null
  /** Completes when the store holds newer tokens than those given. */
  refresh: (session: Session) => Promise<void>
}

export function createSessionRefresher({
  sessionContext,
  callbacks = {},
}: {
  sessionContext: SessionContext
  callbacks?: SessionCallbacks
}): SessionRefresher {
  let inFlight: Promise<void> | undefined

  async function renew({ refreshToken }: Session): Promise<void> {
    try {
      await sessionContext.refreshSession({ refreshToken })
    } catch (failure) {
      const stored = sessionContext.fetchMe()
      const isReplaced = stored !== null && stored.refreshToken !== refreshToken
      if (isReplaced) return
      const error = toApiError(failure)
      if (stored && error.isUnauthorized) {
        sessionContext.reset()
        callbacks.onSessionRejected?.(error)
      }
      throw error
    }
  }

  return {
    currentSession: sessionContext.fetchMe,
    refresh: (session) =>
      (inFlight ??= renew(session).finally(() => {
        inFlight = undefined
      })),
  }
}
