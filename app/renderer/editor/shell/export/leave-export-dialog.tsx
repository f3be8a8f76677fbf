import { useTranslation } from 'react-i18next'

import { StatusDialogModal } from '../../../design-system/index.ts'
import { useLeaveQuestion } from '../../../shell/leave-conditions.ts'

/** Asks before a change of page ends the export. */
export function LeaveExportDialog() {
  const { t } = useTranslation(['native-editor', 'common'])
  const { isAsked, leave, stay } = useLeaveQuestion()
  return (
    <StatusDialogModal
      raiseAboveModal
      open={isAsked}
      onOpenChange={stay}
      status="warning"
      title={t('export_file.leave_title')}
      description={t('export_file.leave_description')}
      confirmLabel={t('export_file.leave_cancel')}
      onConfirm={stay}
      cancelLabel={t('export_file.leave_confirm')}
      onCancel={leave}
      closeLabel={t('common:close')}
    />
  )
}
