import { useTranslation } from 'react-i18next'

import { formatCompactDuration, ProgressBar } from '../../../design-system/index.ts'
import type { LocalAttachment, ReadyAttachmentState } from '../local-attachment.ts'
import { AttachmentFailure } from './attachment-failure.tsx'
import { byteSizeText } from './byte-size-text.ts'
import { MediaChipAction } from './media-chip.tsx'

const NO_PREVIEW_NOTICES = {
  'decoder-stalled': 'media.no_preview.decoder_stalled',
  'preview-timed-out': 'media.no_preview.preview_timed_out',
} as const

type LocalAttachmentStatusProps = {
  attachment: LocalAttachment
  onRetry: (chooseCookies: boolean) => void
}

export function LocalAttachmentStatus({
  attachment: { status, source },
  onRetry,
}: LocalAttachmentStatusProps) {
  const { t } = useTranslation('desktop')
  const isPrepared = status.kind === 'ready' && status.uploadCopy.kind === 'prepared'
  if (isPrepared)
    return <ReadyAttachmentDetails status={status} onRetryPoster={() => onRetry(false)} />

  const step = status.kind === 'ready' ? status.uploadCopy : status
  if (step.kind === 'failed')
    return <AttachmentFailure code={step.code} source={source} onRetry={onRetry} />
  if (step.kind === 'downloading') {
    return (
      <AttachmentProgress
        fraction={step.progress?.fraction ?? null}
        label={t('download.progress_label')}
      />
    )
  }
  return (
    <AttachmentProgress
      fraction={'fraction' in step ? step.fraction : null}
      label={t('media.progress_label')}
    />
  )
}

function AttachmentProgress({ fraction, label }: { fraction: number | null; label: string }) {
  const { i18n } = useTranslation()
  return (
    <div className="flex h-4 items-center gap-2">
      <ProgressBar
        aria-label={label}
        value={fraction === null ? null : Math.round(fraction * 100)}
      />
      {fraction !== null && (
        <span className="w-9 shrink-0 text-right whitespace-nowrap">
          {fraction.toLocaleString(i18n.language, { style: 'percent' })}
        </span>
      )}
    </div>
  )
}

type ReadyAttachmentDetailsProps = { status: ReadyAttachmentState; onRetryPoster: () => void }

function ReadyAttachmentDetails({ status, onRetryPoster }: ReadyAttachmentDetailsProps) {
  const { t, i18n } = useTranslation('desktop')
  const { durationSeconds, missingPosterCode } = status.preview
  const size = byteSizeText(status.media.sizeBytes, i18n.language)
  return (
    <>
      <p>
        {durationSeconds === null
          ? size
          : t('media.ready', { duration: formatCompactDuration(durationSeconds), size })}
      </p>
      {status.isRereadingPoster && (
        <AttachmentProgress fraction={null} label={t('media.progress_label')} />
      )}
      {!status.isRereadingPoster && missingPosterCode && (
        <>
          <p className="line-clamp-2">{t(NO_PREVIEW_NOTICES[missingPosterCode])}</p>
          <MediaChipAction onClick={onRetryPoster}>{t('download.retry')}</MediaChipAction>
        </>
      )}
    </>
  )
}
