import { keepPreviousData, useQuery } from '@tanstack/react-query'

import { useDebouncedValue } from '../../../design-system/index.ts'
import { assistantQueryKeys } from '../../../features/conversations/index.ts'
import { type AgentBrief, useDomain } from '../../../foundation/api/index.ts'

const DEBOUNCE_MS = 350
const FRESH_MS = 60_000

export function useBriefEstimates(brief: AgentBrief, isEnabled: boolean) {
  const { domain } = useDomain()
  // As text, an equal brief built anew is no change.
  const text = JSON.stringify(brief)
  const [settledText] = useDebouncedValue(text, DEBOUNCE_MS)
  const settled = JSON.parse(settledText) as AgentBrief
  const query = useQuery({
    queryKey: assistantQueryKeys.estimates(settled),
    queryFn: ({ signal }) => domain.getAgentRunsContext().estimate(settled, signal),
    enabled: isEnabled,
    placeholderData: keepPreviousData,
    staleTime: FRESH_MS,
    retry: false,
  })
  return {
    estimates: query.isError ? null : (query.data ?? null),
    isUpdating: isEnabled && (text !== settledText || query.isPlaceholderData || query.isFetching),
  }
}
