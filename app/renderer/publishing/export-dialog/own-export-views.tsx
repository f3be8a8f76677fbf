import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Badge, Button, ProgressBar, ShimmerText } from '../../design-system/index.ts'
import { useTurns } from '../publications/index.ts'
import { OutcomeBadge, StepHeading } from './step-heading.tsx'

const EXPORT_PROCESSING_MESSAGES = [
  'rendering_frames',
  'generating_file',
  'preparing_export',
  'finalizing_video',
  'processing_timeline',
] as const

export type ExportProcessingViewProps = {
  /** In percent. */
  progress: number
  thumbnail: string | null
  videoUrl?: string
  onCancel: () => void
}

/** For a caller that makes the video itself. */
export function ExportProcessingView({
  progress,
  thumbnail,
  videoUrl,
  onCancel,
}: ExportProcessingViewProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const message = useTurns(EXPORT_PROCESSING_MESSAGES)
  const [failedThumbnail, setFailedThumbnail] = useState<string>()
  const isShown =
    thumbnail !== null && thumbnail !== failedThumbnail && isShowablePicture(thumbnail)
  return (
    <div className="flex flex-col items-center gap-4 pb-2">
      <Badge variant="tinted" intent="main" size="sm" className="animate-skeleton">
        {t('exporting_badge')}
      </Badge>
      <h2 className="text-headline-2 font-semibold">{t('generating')}</h2>
      <div className="aspect-video w-full overflow-hidden rounded-extra-large bg-black *:size-full *:object-contain">
        {videoUrl && <video src={videoUrl} muted playsInline preload="metadata" />}
        {!videoUrl && isShown && (
          <img src={thumbnail} alt="" onError={() => setFailedThumbnail(thumbnail)} />
        )}
      </div>
      <ProgressBar value={progress} aria-label={t('generating')} />
      <ShimmerText>{`${t(`export_processing_messages.${message}`)}…`}</ShimmerText>
      <Button variant="tinted" intent="basic" onClick={onCancel}>
        {t('cancel')}
      </Button>
    </div>
  )
}

export type DownloadStartedViewProps = {
  fileName: string
  onDone: () => void
  onExportAgain: () => void
}

export function DownloadStartedView({ fileName, onDone, onExportAgain }: DownloadStartedViewProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  return (
    <div className="flex flex-col gap-4 pt-4 pb-2">
      <OutcomeBadge kind="done" />
      <StepHeading
        title={t('download_started')}
        description={`${fileName} ${t('downloading_in_browser')}`}
      />
      <Button onClick={onDone}>{t('done')}</Button>
      <Button variant="ghost" intent="neutral" onClick={onExportAgain}>
        {t('export_again')}
      </Button>
    </div>
  )
}

function isShowablePicture(address: string): boolean {
  const url = URL.parse(address)
  return url !== null && url.pathname !== '/thumbnail'
}
