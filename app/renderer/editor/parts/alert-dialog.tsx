import { createContext, type RefObject, use, useRef } from 'react'

import {
  cn,
  Dialog,
  DialogClose,
  type DialogCloseProps,
  DialogContent,
  type DialogContentProps,
  type DialogProps,
} from '../../design-system/index.ts'

export {
  DialogDescription as AlertDialogDescription,
  DialogOverlay as AlertDialogOverlay,
  DialogPortal as AlertDialogPortal,
  DialogTitle as AlertDialogTitle,
} from '../../design-system/index.ts'

const CancelButtonContext = createContext<RefObject<HTMLButtonElement | null> | null>(null)

function useAlertDialog() {
  const cancelButton = use(CancelButtonContext)
  if (!cancelButton) throw new Error('AlertDialogCancel must be used inside AlertDialogContent')
  return cancelButton
}

export function AlertDialog(props: Omit<DialogProps, 'modal'>) {
  return <Dialog {...props} modal />
}

/** Wants an answer: it opens on its harmless button and a press beside it does nothing. */
export function AlertDialogContent({ className, ...rest }: DialogContentProps) {
  const cancelButton = useRef<HTMLButtonElement>(null)
  return (
    <CancelButtonContext value={cancelButton}>
      <DialogContent
        role="alertdialog"
        isNarrow
        initialFocus={cancelButton}
        onInteractOutside={(interaction) => interaction.preventDefault()}
        className={cn('z-editor-alert', className)}
        {...rest}
      />
    </CancelButtonContext>
  )
}

export function AlertDialogCancel(props: DialogCloseProps) {
  return <DialogClose {...props} ref={useAlertDialog()} />
}
