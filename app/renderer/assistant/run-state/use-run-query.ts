import { keepPreviousData, useQuery } from '@tanstack/react-query'

import { ApiError, useDomain } from '../../foundation/api/index.ts'
import { agentRunQueryKey } from '../../foundation/live-events/index.ts'
import { isStartingRunId } from './run-identity.ts'

const AGAIN_MS = 2000

const mayPass = (error: Error | null): boolean => error instanceof ApiError && error.isRetryable

/** The one entry of a run, which live events keep current. Asks nothing while there is no id. */
export function useRunQuery(runId: string | null | undefined, { isNeeded = false } = {}) {
  const { domain } = useDomain()
  const query = useQuery({
    queryKey: agentRunQueryKey(runId ?? ''),
    queryFn: () => domain.getAgentRunsContext().get(runId!),
    enabled: Boolean(runId) && !isStartingRunId(runId!),
    placeholderData: runId ? keepPreviousData : undefined,
    refetchInterval: ({ state }) => isNeeded && mayPass(state.error) && AGAIN_MS,
  })
  const isResolving = query.isPending || query.isPlaceholderData || mayPass(query.error)
  return { ...query, isResolving: Boolean(runId) && isResolving }
}
