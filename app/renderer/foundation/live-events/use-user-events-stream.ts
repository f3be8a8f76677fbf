import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'

import { useDomain, type UserEvent } from '../api/index.ts'
import { reportError } from '../error-reporting/index.ts'
import { useSession } from '../session/index.ts'
import { applyUserEvent } from './apply-user-event.ts'
import { CORE_QUERY_KEYS } from './query-keys.ts'
import { createSlicedQueue } from './sliced-queue.ts'

/** Keeps the cached answers of the service fresh for as long as somebody is signed in. */
export function useUserEventsStream(): void {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const { isAuthenticated } = useSession()

  useEffect(() => {
    if (!isAuthenticated) return undefined
    const run = new AbortController()
    const versions = new Map<string, number>()
    const arrived = createSlicedQueue<UserEvent>((event) => applyUserEvent(cache, versions, event))
    domain
      .getUsersContext()
      .events({
        signal: run.signal,
        onOpen: () => {
          for (const queryKey of CORE_QUERY_KEYS) void cache.invalidateQueries({ queryKey })
          // The service is back: what failed while it was away, such as the user's name, can load.
          void cache.refetchQueries(
            { type: 'active', predicate: ({ state }) => state.status === 'error' },
            { cancelRefetch: false },
          )
        },
        onEvent: arrived.push,
      })
      .catch((error: unknown) => {
        if (!run.signal.aborted) reportError({ error, tags: { stream: 'user-events' } })
      })
    return () => {
      run.abort()
      arrived.clear()
    }
  }, [domain, cache, isAuthenticated])
}
