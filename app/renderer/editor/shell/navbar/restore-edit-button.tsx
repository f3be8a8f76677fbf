/*
 * Offers to put the original edit back, with a confirmation in between. A press first checks the
 * leave conditions, then opens the dialog, and confirming there runs `onRestore` inside the
 * editor's `run`. The open and restoring flags live in `RestoreEditButton`, since the button and
 * the dialog both depend on them.
 */
import { HistoryIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, Tooltip, TooltipContent, TooltipTrigger } from '../../../design-system/index.ts'
import { areLeaveConditionsMet } from '../../../shell/leave-conditions.ts'
import type { EditorHost } from '../../host/index.ts'
import { LOCKED_LOOK, type lockedButtonOf, WarningDialog } from '../../parts/index.ts'

type RestoreEditDialogProps = {
  open: boolean
  onOpenChange: (isOpen: boolean) => void
  onConfirm: () => void
  /**
   * Turns the dialog to its confirming state while the restore is under way.
   */
  isRestoring: boolean
}

function RestoreEditDialog({ isRestoring, ...dialog }: RestoreEditDialogProps) {
  const { t } = useTranslation('editor')
  return (
    <WarningDialog
      {...dialog}
      isConfirming={isRestoring}
      title={t('navbar.restore_edit_confirm_title')}
      description={t('navbar.restore_edit_confirm_description')}
      cancelLabel={t('navbar.restore_edit_confirm_cancel')}
      closeLabel={t('navbar.restore_edit_confirm_close')}
      confirmLabel={t('navbar.restore_edit_confirm_button')}
    />
  )
}

type RestoreEditButtonProps = {
  onRestore: () => Promise<void>
  run: EditorHost['run']
  lock: ReturnType<typeof lockedButtonOf>
  /**
   * Leaves out the text at every width, and the tooltip then stands in for it.
   */
  isCompact: boolean
}

export function RestoreEditButton({ onRestore, run, lock, isCompact }: RestoreEditButtonProps) {
  const { t } = useTranslation('editor')
  // Set from the answer of the leave conditions, so a refusal leaves the dialog closed.
  const [isOpen, setOpen] = useState(false)
  const [isRestoring, setRestoring] = useState(false)

  // First: the dialog would cover the question about a recording or an export that ends here.
  const ask = async () => setOpen(await areLeaveConditionsMet())

  // Nothing is caught here: a failure passes through `finally` and reaches `run`, which has to
  // report it.
  const restore = () =>
    run(async () => {
      // Set before the wait, so that the button is disabled meanwhile. It is reset after a failure
      // too, or the restore could not be tried again.
      setRestoring(true)
      try {
        await onRestore()
      } finally {
        setRestoring(false)
        // After a failure too: the dialog would cover the line that explains it.
        setOpen(false)
      }
    })

  // Unless compact, the text shows from the `xl` width on and the tooltip below it, so the words
  // do not appear twice.
  return (
    <>
      <Tooltip>
        <TooltipTrigger asChild>
          <Button
            size="sm"
            variant="tinted"
            intent="basic"
            aria-label={t('navbar.restore_edit')}
            className={`shrink-0 px-2.5 text-caption ${LOCKED_LOOK}`}
            disabled={isRestoring}
            onClick={() => void ask()}
            {...lock}
          >
            <HistoryIcon />
            {!isCompact && <span className="max-xl:hidden">{t('navbar.restore_edit')}</span>}
          </Button>
        </TooltipTrigger>
        <TooltipContent side="bottom" className={isCompact ? undefined : 'xl:hidden'}>
          {t('navbar.restore_edit')}
        </TooltipContent>
      </Tooltip>
      <RestoreEditDialog
        open={isOpen}
        onOpenChange={setOpen}
        onConfirm={restore}
        isRestoring={isRestoring}
      />
    </>
  )
}
