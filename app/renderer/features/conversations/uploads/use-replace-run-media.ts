/*
 * Gives a refused run other videos once these have their media ids. `replaceRunMedia` stores a
 * record with the ids of the uploads, and an effect watches records and items until it can either
 * ask the service for a new run or give up and cancel the uploads. The new run goes into the query
 * cache, where the refused one is made to point to it. The status handed out is derived on render
 * from the record and its uploads.
 */
import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { type AgentRun, useDomain } from '../../../foundation/api/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import { refreshQuery } from '../../../foundation/live-events/index.ts'
import type { MediaUploads, UploadItem } from '../../uploads/index.ts'
import { assistantQueryKeys } from '../query-keys.ts'
import { isUploadFailed, itemsOf } from './upload-status.ts'

type Replacement = {
  id: string
  refusedRunId: string
  conversationId: string
  itemIds: string[]
  outcome: 'pending' | 'started' | 'failed'
}

/** Other videos for a run that the service refused. */
export type RunMediaReplacement = Replacement & { status: 'sending' | 'started' | 'failed' }

export function recordRunReplacement(
  cache: QueryClient,
  refusedRunId: string,
  run: AgentRun,
): void {
  // Fills an empty entry only; a run that is already cached may be further on than this answer.
  cache.setQueryData<AgentRun>(assistantQueryKeys.run(run.runId), (known) => known ?? run)
  // Its events may have overtaken this answer, even the one that ended it.
  refreshQuery(cache, assistantQueryKeys.run(run.runId))
  // If the refused run is not cached, the updater returns undefined and nothing is written.
  cache.setQueryData<AgentRun>(
    assistantQueryKeys.run(refusedRunId),
    (refused) => refused && { ...refused, overriddenBy: run.runId, overridableChecks: [] },
  )
}

function statusOf(
  { outcome, itemIds }: Replacement,
  items: readonly UploadItem[],
): RunMediaReplacement['status'] {
  if (outcome !== 'pending') return outcome
  const own = itemsOf(itemIds, items)
  // A removed upload fails the replacement: with two ids and one item left, 1 < 2. This counts
  // only while the outcome is pending, so items may leave the queue after the start.
  return own.length < itemIds.length || own.some(isUploadFailed) ? 'failed' : 'sending'
}

export function useReplaceRunMedia({ items, cancel }: MediaUploads) {
  const { t } = useTranslation('assistant')
  const { domain } = useDomain()
  const cache = useQueryClient()
  const [records, setRecords] = useState<readonly Replacement[]>([])
  // Records already acted on. The outcome comes only with the answer, and the effect may run many
  // times before that.
  const handled = useRef(new Set<string>())

  // Cancels every upload of the record, also those that went well, since the videos replace the
  // old ones together or not at all.
  const giveUp = useEffectEvent(({ itemIds }: Replacement, { isTold }: { isTold: boolean }) => {
    for (const itemId of itemIds) cancel(itemId)
    if (isTold) showToast({ status: 'danger', title: t('run.refused.upload_failed') })
  })

  const replace = useEffectEvent(async (record: Replacement, mediaIds: string[]) => {
    const { id, refusedRunId, conversationId } = record
    let outcome: Replacement['outcome'] = 'started'
    try {
      recordRunReplacement(
        cache,
        refusedRunId,
        await domain.getAgentRunsContext().replaceMedia(refusedRunId, mediaIds),
      )
    } catch (error) {
      reportError({ error, tags: { assistant: 'replace-run-media' } })
      giveUp(record, { isTold: true })
      outcome = 'failed'
    }
    // Done after a failure too, so the cache follows what the service holds, whatever became of
    // the request.
    refreshQuery(cache, assistantQueryKeys.run(refusedRunId))
    refreshQuery(cache, assistantQueryKeys.conversation(conversationId))
    setRecords((all) => all.map((other) => (other.id === id ? { ...other, outcome } : other)))
  })

  useEffect(() => {
    for (const record of records) {
      const own = itemsOf(record.itemIds, items)
      const mediaIds = own.flatMap(({ mediaId }) => mediaId ?? [])
      const hasFailed = statusOf(record, items) === 'failed'
      // With two files and one media id, 1 < 2 and the record waits for the next change of items.
      // A failure is acted on without waiting for the other files.
      if (handled.current.has(record.id) || (!hasFailed && mediaIds.length < own.length)) continue
      handled.current.add(record.id)
      // Whoever removed a file needs no word about it.
      if (hasFailed) giveUp(record, { isTold: own.length === record.itemIds.length })
      // oxlint-disable-next-line react/set-state-in-effect -- the outcome is set once the service has answered
      else void replace(record, mediaIds)
    }
  }, [records, items])

  const replaceRunMedia = useCallback(
    (conversationId: string, refusedRunId: string, added: readonly UploadItem[]) => {
      if (added.length === 0) return
      const record: Replacement = {
        id: crypto.randomUUID(),
        refusedRunId,
        conversationId,
        itemIds: added.map(({ id }) => id),
        outcome: 'pending',
      }
      // A new attempt takes the place of the earlier record for the same refused run, so there is
      // one at most.
      setRecords((all) => [...all.filter((other) => other.refusedRunId !== refusedRunId), record])
    },
    [],
  )
  const replacements = useMemo(
    (): RunMediaReplacement[] =>
      records.map((record) => ({ ...record, status: statusOf(record, items) })),
    [records, items],
  )

  return { replacements, replaceRunMedia }
}
