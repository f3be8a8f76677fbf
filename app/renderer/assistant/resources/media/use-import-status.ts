import { skipToken, useMutation, useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'

import { useImportFailureToast } from '../../../features/video-import/server-import/index.ts'
import { type MediaRecord, SocialImportError, useDomain } from '../../../foundation/api/index.ts'
import {
  type ImportProgress,
  mediaQueryKey,
  refreshQuery,
  socialImportProgressQueryKey,
} from '../../../foundation/live-events/index.ts'
import { isImportPending } from './media-chip-state.ts'

const QUIET_MS = 30_000
const POLL_MS = 10_000

function useHasPassed(time: number | null): boolean {
  const [passed, setPassed] = useState<number | null>(null)
  useEffect(() => {
    if (time === null) return
    const timer = setTimeout(() => setPassed(time), time - Date.now())
    return () => clearTimeout(timer)
  }, [time])
  return time !== null && passed === time
}

/** Live events bring an import's progress; it is asked for only once they have fallen silent. */
export function useImportStatus(mediaId: string, record?: MediaRecord): ImportProgress | undefined {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const queryKey = socialImportProgressQueryKey(mediaId)
  const { data: progress } = useQuery<ImportProgress>({ queryKey, queryFn: skipToken })
  const [shownAt] = useState(Date.now)
  const importId = progress?.importId ?? record?.import?.importId
  const isPending = Boolean(importId) && isImportPending(record, progress)
  const isQuiet = useHasPassed(isPending ? (progress?.eventAt ?? shownAt) + QUIET_MS : null)

  useQuery({
    queryKey: ['social-imports', 'poll', importId],
    enabled: isQuiet,
    staleTime: POLL_MS,
    refetchInterval: POLL_MS,
    queryFn: async () => {
      const { id, status, percent, failureCode } = await domain
        .getSocialsContext()
        .getImport(importId!)
      cache.setQueryData<ImportProgress>(queryKey, (known) => ({
        importId: id,
        status,
        percent: known?.status === status ? Math.max(known.percent, percent) : percent,
        code: failureCode ?? null,
        eventAt: known?.eventAt ?? shownAt,
        posterUrl: known?.posterUrl ?? null,
      }))
      if (status === 'IMPORTED') refreshQuery(cache, mediaQueryKey(mediaId))
      return status
    },
  })
  return progress
}

export function useRetryImport(mediaId: string) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const showFailure = useImportFailureToast()
  return useMutation({
    mutationFn: (importId: string) => domain.getSocialsContext().retryImport(importId),
    onSuccess: ({ importId, status }) => {
      const percent = status === 'IMPORTED' ? 100 : 0
      cache.setQueryData<ImportProgress>(socialImportProgressQueryKey(mediaId), {
        importId,
        status,
        percent,
        code: null,
        eventAt: Date.now(),
        posterUrl: null,
      })
      cache.setQueryData<MediaRecord>(
        mediaQueryKey(mediaId),
        (record) =>
          record && { ...record, import: { importId, status: 'DOWNLOADING', percent: 0 } },
      )
      refreshQuery(cache, mediaQueryKey(mediaId))
    },
    onError: (error) => {
      const isUnderWay = error instanceof SocialImportError && error.code === 'IMPORT_NOT_FAILED'
      if (isUnderWay) refreshQuery(cache, mediaQueryKey(mediaId))
      else showFailure(error)
    },
  })
}
