import { useTranslation } from 'react-i18next'

import { Button, cn, showToast } from '../../../design-system/index.ts'
import {
  isUploadInFlight,
  uploadBatchProgress,
  useConversationUploads,
} from '../../../features/conversations/index.ts'
import { CreditCostWarning } from '../../../features/credits/index.ts'
import type { BriefEstimate } from '../../../foundation/api/index.ts'
import { Swap } from '../../cards/index.ts'
import { estimateTimeLabel } from '../estimates/index.ts'

type BriefFooterProps = {
  estimate?: BriefEstimate | null
  /** The start waits for these while they upload. */
  mediaIds: string[]
  isUpdating: boolean
  isStarting: boolean
  canStart: boolean
  isConfirmation: boolean
  hasRule: boolean
  onStart: () => void
}

function useBriefUploadPercent(mediaIds: string[]): number | null {
  const uploading = useConversationUploads().items.filter(
    (item) => item.mediaId && mediaIds.includes(item.mediaId) && isUploadInFlight(item),
  )
  return uploading.length > 0 ? uploadBatchProgress(uploading).percent : null
}

export function BriefFooter({
  estimate,
  mediaIds,
  isUpdating,
  isStarting,
  canStart,
  isConfirmation,
  hasRule,
  onStart,
}: BriefFooterProps) {
  const { t } = useTranslation('assistant')
  const percent = useBriefUploadPercent(mediaIds)
  const cost = estimate?.creditsExpected ?? estimate?.creditsMax
  const statusOf = () => {
    if (percent !== null) return { id: 'upload', text: t('brief.uploading_video', { percent }) }
    return estimate
      ? { id: 'ready', text: t('brief.ready_in', { time: estimateTimeLabel(t, estimate) }) }
      : { id: 'empty', text: '' }
  }
  const { id, text } = statusOf()
  const press = () =>
    percent === null ? onStart() : showToast({ title: t('brief.wait_for_upload') })
  return (
    <footer
      className={cn(
        'flex flex-wrap items-center gap-x-4 gap-y-2 py-3 pr-3 pl-5',
        hasRule && 'border-t border-outline',
      )}
    >
      {typeof cost === 'number' && <CreditCostWarning cost={cost} className="w-full" />}
      <p
        aria-live="polite"
        className={cn(
          'min-w-0 flex-1 text-body-2 text-on-surface-muted tabular-nums transition-opacity',
          isUpdating && 'opacity-dim-2',
        )}
      >
        <Swap id={id} seconds={0.3}>
          {text}
        </Swap>
      </p>
      <Button
        size="sm"
        className="px-5"
        disabled={!canStart}
        isLoading={isStarting}
        onClick={press}
      >
        {t(isConfirmation ? 'brief.confirm' : 'brief.start')}
      </Button>
    </footer>
  )
}
