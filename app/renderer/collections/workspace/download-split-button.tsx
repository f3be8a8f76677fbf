import { ChevronDownIcon, DownloadIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, cn, IconButton } from '../../design-system/index.ts'

type DownloadSplitButtonProps = {
  onDownload: () => void
  onChooseQuality?: () => void
  /** What the file will be, such as its size. */
  downloadSettingsLabel?: string
  progressLabel?: string
  isDisabled: boolean
  isDownloadBusy: boolean
}

export function DownloadSplitButton({
  onDownload,
  onChooseQuality,
  downloadSettingsLabel,
  progressLabel,
  isDisabled,
  isDownloadBusy,
}: DownloadSplitButtonProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  const settings = progressLabel ? undefined : downloadSettingsLabel
  const isInactive = isDisabled || isDownloadBusy || Boolean(progressLabel)
  return (
    <div className="flex gap-px">
      <Button
        size="sm"
        disabled={isInactive}
        className={cn('group/download', onChooseQuality && 'rounded-r-none')}
        aria-label={settings && t('download_with_settings', { settings })}
        onClick={onDownload}
      >
        <DownloadIcon aria-hidden />
        {settings ? <TextOrSettings settings={settings} /> : (progressLabel ?? t('download'))}
      </Button>
      {onChooseQuality && (
        <IconButton
          size="sm"
          variant="solid"
          intent="main"
          disabled={isInactive}
          className="rounded-l-none"
          aria-label={t('download_quality')}
          title={t('download_quality')}
          onClick={onChooseQuality}
        >
          <ChevronDownIcon />
        </IconButton>
      )}
    </div>
  )
}

/** Both share one place, so that the button keeps its width under the pointer. */
function TextOrSettings({ settings }: { settings: string }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  return (
    <span className="grid *:[grid-area:1/1]">
      <span className="group-hover/download:invisible group-focus-visible/download:invisible">
        {t('download')}
      </span>
      <span className="invisible group-hover/download:visible group-focus-visible/download:visible">
        {settings}
      </span>
    </span>
  )
}
