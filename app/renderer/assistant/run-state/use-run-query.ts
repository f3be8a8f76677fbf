import { keepPreviousData, useQuery } from '@tanstack/react-query'

import { useDomain } from '../../foundation/api/index.ts'
import { agentRunQueryKey } from '../../foundation/live-events/index.ts'
import { isStartingRunId } from './run-identity.ts'

/** The one entry of a run, which live events keep current. Asks nothing while there is no id. */
export function useRunQuery(runId: string | null | undefined) {
  const { domain } = useDomain()
  return useQuery({
    queryKey: agentRunQueryKey(runId ?? ''),
    queryFn: () => domain.getAgentRunsContext().get(runId!),
    enabled: Boolean(runId) && !isStartingRunId(runId!),
    placeholderData: runId ? keepPreviousData : undefined,
  })
}
