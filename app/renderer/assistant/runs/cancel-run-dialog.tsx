import { useMutation, useQueryClient } from '@tanstack/react-query'
import { CircleStopIcon } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast, StatusDialogModal } from '../../design-system/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import {
  agentRunQueryKey,
  collectionsQueryKey,
  refreshQuery,
} from '../../foundation/live-events/index.ts'

type CancelledRun = { runId: string; collectionId?: string }

function useCancelRunMutation() {
  const { domain } = useDomain()
  const cache = useQueryClient()
  return useMutation({
    mutationFn: ({ runId }: CancelledRun) => domain.getAgentRunsContext().cancel(runId),
    onSuccess: (run, { collectionId }) => {
      cache.setQueryData(agentRunQueryKey(run.runId), run)
      if (!collectionId) return
      void cache.invalidateQueries({ queryKey: ['collection', collectionId] })
      void cache.invalidateQueries({ queryKey: collectionsQueryKey })
    },
    onError: (_error, { runId }) => refreshQuery(cache, agentRunQueryKey(runId)),
  })
}

type CancelRunDialogProps = CancelledRun & {
  isOpen: boolean
  onOpenChange: (isOpen: boolean) => void
}

export function CancelRunDialog({ isOpen, onOpenChange, ...run }: CancelRunDialogProps) {
  const { t } = useTranslation('shared', { keyPrefix: 'cancel_run' })
  const cancel = useCancelRunMutation()
  /** The second press of a double click may come before the next render, or while the dialog closes. */
  const isAsked = useRef(false)
  useEffect(() => {
    if (isOpen) isAsked.current = false
  }, [isOpen])
  const confirm = async () => {
    if (isAsked.current) return
    isAsked.current = true
    await cancel.mutateAsync(run).catch(() => showToast({ status: 'danger', title: t('failed') }))
    onOpenChange(false)
  }
  return (
    <StatusDialogModal
      open={isOpen}
      onOpenChange={onOpenChange}
      status="danger"
      icon={<CircleStopIcon />}
      title={t('title')}
      description={t('description')}
      confirmLabel={t('confirm')}
      cancelLabel={t('keep')}
      closeLabel={t('keep')}
      isConfirming={cancel.isPending}
      onConfirm={() => void confirm()}
    />
  )
}
