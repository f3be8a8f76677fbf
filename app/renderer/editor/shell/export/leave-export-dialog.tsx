import { useTranslation } from 'react-i18next'

import { LeaveQuestion } from '../leave-question.tsx'

/** Asks before a change of page ends the export. */
export function LeaveExportDialog() {
  const { t } = useTranslation('native-editor', { keyPrefix: 'export_file' })
  return (
    <LeaveQuestion
      title={t('leave_title')}
      description={t('leave_description')}
      leaveLabel={t('leave_confirm')}
      stayLabel={t('leave_cancel')}
    />
  )
}
