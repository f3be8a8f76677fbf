/*
 * Asks for confirmation before the user leaves the recorder. The owner holds the open state;
 * confirming first runs the leave handler and then asks the owner to close the dialog, while
 * cancelling only goes through the open state.
 */
import { TriangleAlertIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { StatusDialogModal } from '../../../design-system/index.ts'

type ExitConfirmDialogProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  onConfirmLeave: () => void
  /** Earlier parts were handed on, and stay. */
  losesOnlyRest?: boolean
  /**
   * Text already translated by the caller, shown on its own line below the description; left out,
   * that line isn't rendered.
   */
  alsoLost?: string
}

export function ExitConfirmDialog({
  open,
  onOpenChange,
  onConfirmLeave,
  losesOnlyRest = false,
  alsoLost,
}: ExitConfirmDialogProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  return (
    <StatusDialogModal
      raiseAboveModal
      open={open}
      onOpenChange={onOpenChange}
      status="danger"
      icon={<TriangleAlertIcon />}
      title={t('exit_confirm_title')}
      description={
        <>
          {t(losesOnlyRest ? 'exit_confirm_rest_description' : 'exit_confirm_description')}
          {alsoLost && <span className="mt-2 block">{alsoLost}</span>}
        </>
      }
      closeLabel={t('exit_confirm_close_aria')}
      cancelLabel={t('exit_confirm_cancel')}
      confirmLabel={t('exit_confirm_leave')}
      onConfirm={() => {
        onConfirmLeave()
        onOpenChange(false)
      }}
    />
  )
}
