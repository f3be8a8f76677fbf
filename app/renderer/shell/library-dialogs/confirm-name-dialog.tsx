/*
 * Shows a confirmation for a destructive step, which can demand that a given text be typed first.
 * The typed text is compared with `confirmValue` on each render, and the result enables both the
 * button and the Enter key. Confirming runs the caller's task, and the dialog asks to be closed
 * after the task has succeeded.
 */
import { Trash2Icon } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  FieldLabel,
  FormField,
  ResponsiveConfirmDialog,
  TextField,
  useSingleTask,
} from '../../design-system/index.ts'

export type ConfirmNameDialogProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  /** The dialog stays open when it fails. */
  onConfirm: () => unknown
  /** What has to be typed; an empty text asks for nothing. */
  confirmValue: string
  isLoading?: boolean
  title: ReactNode
  description?: ReactNode
  inputLabel?: string
  confirmLabel: ReactNode
  placeholderValue?: string
  nested?: boolean | number
}

/** Asks before something is lost. */
export function ConfirmNameDialog({
  open,
  onOpenChange,
  onConfirm,
  confirmValue,
  isLoading = false,
  title,
  description,
  inputLabel,
  confirmLabel,
  placeholderValue,
  nested,
}: ConfirmNameDialogProps) {
  const { t } = useTranslation('common')
  const [typed, setTyped] = useState('')
  const { isRunning, run } = useSingleTask()
  const isBusy = isLoading || isRunning
  // The comparison is exact, so case and spaces count. Without a text to type no field is shown,
  // and the match holds from the start.
  const isTyped = typed === confirmValue
  // Clears the text during render once the dialog is closed; otherwise the next opening could
  // start already confirmed.
  if (!open && typed !== '') setTyped('')

  const confirm = () => {
    // Enter reaches this without the button, so the button's disabled state alone would not hold
    // it back.
    if (!isTyped || isBusy) return
    void run(onConfirm, () => onOpenChange(false))
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // Tab fills in the expected text instead of moving on. Once the text matches, Tab leaves the
    // field as usual, and Shift+Tab does so at any time.
    if (event.key === 'Tab' && !event.shiftKey && !isTyped) {
      event.preventDefault()
      setTyped(confirmValue)
    }
    if (event.key === 'Enter') {
      event.preventDefault()
      confirm()
    }
  }

  return (
    <ResponsiveConfirmDialog
      open={open}
      onOpenChange={onOpenChange}
      nested={nested}
      status="danger"
      icon={<Trash2Icon />}
      title={title}
      description={description}
      cancelLabel={t('cancel')}
      closeLabel={t('cancel')}
      confirmLabel={confirmLabel}
      onConfirm={confirm}
      isConfirming={isBusy}
      isConfirmDisabled={!isTyped || isBusy}
    >
      {confirmValue !== '' && (
        <FormField>
          <FieldLabel className="text-caption">{inputLabel}</FieldLabel>
          <TextField
            value={typed}
            disabled={isBusy}
            placeholder={placeholderValue ?? confirmValue}
            onValueChange={setTyped}
            onKeyDown={onKeyDown}
          />
        </FormField>
      )}
    </ResponsiveConfirmDialog>
  )
}
