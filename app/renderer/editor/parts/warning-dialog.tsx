import { TriangleAlertIcon } from 'lucide-react'

import { Button, CloseButton, cn } from '../../design-system/index.ts'
import {
  AlertDialog,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogOverlay,
  AlertDialogPortal,
  AlertDialogTitle,
} from './alert-dialog.tsx'

const TONES = {
  danger: 'bg-error-container text-on-error-container',
  alert: 'bg-alert-container text-on-alert-container',
}

type WarningDialogProps = {
  open: boolean
  onOpenChange: (isOpen: boolean) => void
  title: string
  description: string
  cancelLabel: string
  confirmLabel: string
  closeLabel?: string
  /** Whether something is lost, or only changed in many places. */
  tone?: keyof typeof TONES
  className?: string
  /** The work has begun: the dialog stays until its owner closes it. */
  isConfirming?: boolean
  onConfirm: () => void
}

/** Asks before an action that reaches further than the person may see. */
export function WarningDialog(props: WarningDialogProps) {
  const { closeLabel, isConfirming = false, onOpenChange, tone = 'danger' } = props
  return (
    <AlertDialog
      open={props.open}
      onOpenChange={(isOpen) => (isOpen || !isConfirming) && onOpenChange(isOpen)}
    >
      <AlertDialogPortal>
        <AlertDialogOverlay />
        <AlertDialogContent size="sm" className={props.className}>
          <div className="flex flex-col items-center gap-2 text-center">
            <span className={cn('mb-2 grid size-12 place-items-center rounded-full', TONES[tone])}>
              <TriangleAlertIcon aria-hidden className="size-6" />
            </span>
            <AlertDialogTitle className="group-has-data-dialog-close/dialog:px-10">
              {props.title}
            </AlertDialogTitle>
            <AlertDialogDescription>{props.description}</AlertDialogDescription>
            <div className="mt-4 grid w-full grid-cols-2 gap-2">
              <AlertDialogCancel asChild>
                <Button variant="tinted" intent="basic" disabled={isConfirming}>
                  {props.cancelLabel}
                </Button>
              </AlertDialogCancel>
              <Button
                intent={tone === 'danger' ? 'danger' : 'main'}
                isLoading={isConfirming}
                onClick={props.onConfirm}
              >
                {props.confirmLabel}
              </Button>
            </div>
          </div>
          {closeLabel && <CloseButton aria-label={closeLabel} disabled={isConfirming} />}
        </AlertDialogContent>
      </AlertDialogPortal>
    </AlertDialog>
  )
}
