/*
 * Fills its container with the state of a save: a spinner with the current step, or an alert text
 * once it has failed.
 */
import { useTranslation } from 'react-i18next'

import { Spinner } from '../../design-system/index.ts'

export type Saving = {
  /** From 0 to 100. */
  progress: number
  /**
   * Wins over progress, whatever its value.
   */
  hasFailed: boolean
}

export function SaveProgressPanel({ progress, hasFailed }: Saving) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  // Rounding down shows 99.7 as 99, so the upload text never reads 100; from there on the creating
  // text takes over.
  const step = progress < 100 ? t('uploading', { progress: Math.floor(progress) }) : t('creating')
  return (
    <div
      role={hasFailed ? 'alert' : 'status'}
      className="flex size-full flex-col items-center justify-center gap-4 p-6 text-center text-body-1 font-medium tabular-nums"
    >
      {!hasFailed && <Spinner size="lg" intent="main" />}
      {hasFailed ? t('save_failed') : step}
    </div>
  )
}
