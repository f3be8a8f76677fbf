/*
 * Shows a single info banner about originals, or nothing at all. A missing original known by name
 * takes precedence over the vaguer notice that the source is unknown.
 */
import { useTranslation } from 'react-i18next'

import { AlertBanner, cn } from '../../design-system/index.ts'
import type { MediaStorage } from '../../foundation/desktop-app/index.ts'

export type LightCopyNoticeProps = {
  storage: MediaStorage
  missingOriginalName: string | undefined
  isSourceUnknown: boolean
  className?: string
}

export function LightCopyNotice({
  storage,
  missingOriginalName: name,
  isSourceUnknown,
  className,
}: LightCopyNoticeProps) {
  const { t } = useTranslation('native-editor')
  // A name is shown for any kind of storage; without one, the unknown source matters only when the
  // storage is local.
  if (name === undefined && !(isSourceUnknown && storage.kind === 'local')) return null
  return (
    <AlertBanner intent="info" role="status" className={cn('pointer-events-none py-2', className)}>
      {name === undefined ? t('light_copy_unknown_notice') : t('light_copy_notice', { name })}
    </AlertBanner>
  )
}
