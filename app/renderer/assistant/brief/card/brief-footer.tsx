import { useTranslation } from 'react-i18next'

import { Button, cn, showToast } from '../../../design-system/index.ts'
import {
  isUploadInFlight,
  resumeLabelOf,
  uploadBatchProgress,
  useConversationComposer,
  useConversationUploads,
  useInterruptedUploads,
} from '../../../features/conversations/index.ts'
import { CreditCostWarning } from '../../../features/credits/index.ts'
import type { BriefEstimate, Conversation } from '../../../foundation/api/index.ts'
import { Swap } from '../../cards/index.ts'
import { isLogoUpload } from '../brand/index.ts'
import { estimateTimeLabel } from '../estimates/index.ts'

type BriefFooterProps = {
  thread: Conversation
  estimate?: BriefEstimate | null
  /** The start waits for these while they upload. */
  mediaIds: string[]
  /** And for a logo, if it is to be shown. */
  takesLogo: boolean
  isUpdating: boolean
  isStarting: boolean
  canStart: boolean
  isConfirmation: boolean
  hasRule: boolean
  onStart: () => void
}

function useBriefUploadPercent(mediaIds: string[], takesLogo: boolean): number | null {
  const uploading = useConversationUploads().items.filter(
    (item) =>
      isUploadInFlight(item) &&
      (mediaIds.includes(item.mediaId ?? '') || (takesLogo && isLogoUpload(item))),
  )
  return uploading.length > 0 ? uploadBatchProgress(uploading).percent : null
}

/** Nothing would ever end a wait for such an upload: the answer leads to the button that goes on with it. */
function useInterruptionNotice(thread: Conversation, mediaIds: string[]): (() => void) | null {
  const { t } = useTranslation('assistant')
  const { resumeButtonRef } = useConversationComposer()
  const interrupted = useInterruptedUploads(thread)
  if (!interrupted.some(({ mediaId }) => mediaIds.includes(mediaId))) return null
  const action = {
    label: t(resumeLabelOf(interrupted)),
    onClick: () => resumeButtonRef.current?.click(),
  }
  return () => void showToast({ status: 'alert', title: t('thread.resume_title'), action })
}

export function BriefFooter({
  thread,
  estimate,
  mediaIds,
  takesLogo,
  isUpdating,
  isStarting,
  canStart,
  isConfirmation,
  hasRule,
  onStart,
}: BriefFooterProps) {
  const { t } = useTranslation('assistant')
  const percent = useBriefUploadPercent(mediaIds, takesLogo)
  const cost = estimate?.creditsExpected ?? estimate?.creditsMax
  const statusOf = () => {
    if (percent !== null) return { id: 'upload', text: t('brief.uploading_video', { percent }) }
    return estimate
      ? { id: 'ready', text: t('brief.ready_in', { time: estimateTimeLabel(t, estimate) }) }
      : { id: 'empty', text: '' }
  }
  const { id, text } = statusOf()
  const explainInterruption = useInterruptionNotice(thread, mediaIds)
  const press = () => {
    if (percent !== null) showToast({ title: t('brief.wait_for_upload') })
    else if (explainInterruption) explainInterruption()
    else onStart()
  }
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
