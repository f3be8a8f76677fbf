import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'

import { useConversationQuery } from '../../features/conversations/index.ts'
import type { CollectionSummary } from '../../foundation/api/index.ts'
import { refreshQuery } from '../../foundation/live-events/index.ts'
import { collectionProjectsQueryKey, collectionQueryKey } from '../../shell/library/index.ts'

/** A finished collection is not polled, yet its chat can start a run that adds to it. */
export function useRefreshOnRuns({ id, conversationId }: CollectionSummary): void {
  const cache = useQueryClient()
  const runId = useConversationQuery(conversationId).data?.activeRunId ?? null
  const lastRunId = useRef(runId)
  useEffect(() => {
    if (lastRunId.current === runId) return
    lastRunId.current = runId
    void refreshQuery(cache, collectionQueryKey(id))
    void refreshQuery(cache, collectionProjectsQueryKey(id))
  }, [cache, id, runId])
}
