/*
 * Shows a warning dialog while `useLeaveQuestion` has a page change waiting, and gives the answer
 * back through `leave` or `stay`.
 */
import { useTranslation } from 'react-i18next'

import { StatusDialogModal } from '../../design-system/index.ts'
import { useLeaveQuestion } from '../../shell/leave-conditions.ts'

type LeaveQuestionProps = Record<'title' | 'description' | 'leaveLabel' | 'stayLabel', string> &
  Parameters<typeof useLeaveQuestion>[0]

/** Asks before a change of page, for as long as it is there. */
export function LeaveQuestion({
  leaveLabel,
  stayLabel,
  endsSafely,
  ...question
}: LeaveQuestionProps) {
  const { t } = useTranslation('common')
  // Staying is the confirming answer, and closing the dialog counts as staying too, so leaving
  // takes a press on the cancel button.
  const { isAsked, leave, stay } = useLeaveQuestion({ endsSafely })
  return (
    <StatusDialogModal
      {...question}
      raiseAboveModal
      open={isAsked}
      onOpenChange={stay}
      status="warning"
      confirmLabel={stayLabel}
      onConfirm={stay}
      cancelLabel={leaveLabel}
      onCancel={leave}
      closeLabel={t('close')}
    />
  )
}
