/*
 * Wraps the design system's status dialog as a warning that names one file and asks whether to
 * export anyway. It keeps no state: the parent decides when it is open, handles closing and
 * confirming, and says when the export is running.
 */
import { useTranslation } from 'react-i18next'

import { StatusDialogModal } from '../../design-system/index.ts'

export type LightCopyExportDialogProps = {
  name: string
  open: boolean
  onOpenChange: (open: boolean) => void
  onConfirm: () => void
  isExporting?: boolean
}

export function LightCopyExportDialog({
  name,
  open,
  onOpenChange,
  onConfirm,
  isExporting,
}: LightCopyExportDialogProps) {
  // Code that opens the dialog from elsewhere has to load this namespace first, as
  // useLightCopyQuestion does.
  const { t } = useTranslation('native-editor')
  return (
    <StatusDialogModal
      raiseAboveModal
      status="warning"
      open={open}
      onOpenChange={onOpenChange}
      title={t('light_copy_export.title')}
      description={t('light_copy_export.description', { name })}
      closeLabel={t('light_copy_export.close')}
      cancelLabel={t('light_copy_export.cancel')}
      confirmLabel={t('light_copy_export.confirm')}
      isConfirming={isExporting}
      onConfirm={onConfirm}
    />
  )
}
