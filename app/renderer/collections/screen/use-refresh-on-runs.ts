import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'

import { useConversationQuery } from '../../features/conversations/index.ts'
import type { CollectionSummary } from '../../foundation/api/index.ts'
import { refreshQuery } from '../../foundation/live-events/index.ts'
import { collectionProjectsQueryKey, collectionQueryKey } from '../../shell/library/index.ts'

/**
 * A finished collection is not polled, yet its chat can start a run that adds to it, and bring earlier
 * clips back without one.
 */
export function useRefreshOnRuns({ id, conversationId }: CollectionSummary): void {
  const cache = useQueryClient()
  const { data } = useConversationQuery(conversationId)
  const runId = data?.activeRunId ?? null
  const shown = data?.messages?.filter(({ parts }) => parts.some(({ type }) => type === 'projects'))
  const shownCount = shown?.length
  const last = useRef({ runId, shownCount })
  useEffect(() => {
    const before = last.current
    last.current = { runId, shownCount }
    const isFirst = before.shownCount === undefined
    if (before.runId === runId && (isFirst || before.shownCount === shownCount)) return
    void refreshQuery(cache, collectionQueryKey(id))
    void refreshQuery(cache, collectionProjectsQueryKey(id))
  }, [cache, id, runId, shownCount])
}
