/*
 * Lays out a confirmation or an outcome: an icon, a title, optional text and children, and a row
 * of buttons. `StatusDialog` is only the content and holds no state; `StatusDialogModal` puts it
 * in a dialog of its own. Confirming only calls `onConfirm`, so the caller decides when to close.
 */
import { CircleCheckIcon, CircleXIcon, InfoIcon, TriangleAlertIcon } from 'lucide-react'
import type { ReactElement, ReactNode } from 'react'

import { Button } from '../button/button.tsx'
import { Icon } from '../icon.tsx'
import { cn } from '../variants.ts'
import {
  CloseButton,
  Dialog,
  DialogContent,
  DialogDescription,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
} from './dialog.tsx'
import { RAISED_CONTENT_LAYER, RAISED_OVERLAY_LAYER } from './layers.ts'

/**
 * `as const` keeps the literal values, so the keys serve as the type of `status` and
 * `confirmIntent` is not widened to a plain string.
 */
export const STATUS_TONES = {
  danger: { icon: <CircleXIcon />, disc: 'role-error', confirmIntent: 'danger' },
  warning: { icon: <TriangleAlertIcon />, disc: 'role-alert', confirmIntent: 'main' },
  info: { icon: <InfoIcon />, disc: 'role-info', confirmIntent: 'main' },
  success: { icon: <CircleCheckIcon />, disc: 'role-success', confirmIntent: 'main' },
} as const

export type StatusDialogProps = {
  status: keyof typeof STATUS_TONES
  title: ReactNode
  description?: ReactNode
  confirmLabel: ReactNode
  onConfirm: () => void
  isConfirming?: boolean
  isConfirmDisabled?: boolean
  cancelLabel?: ReactNode
  /**
   * Called by the built-in cancel button only; a `secondaryAction` has to bring its own handler.
   */
  onCancel?: () => void
  /** Stands in the cancel button's place. */
  secondaryAction?: ReactNode
  icon?: ReactElement
  children?: ReactNode
  /** Lets the children scroll when the window is too low for them. */
  fitsViewport?: boolean
}

/** The panel of a confirmation or an outcome; it stands inside a dialog or a sheet. */
export function StatusDialog({
  status,
  title,
  description,
  confirmLabel,
  onConfirm,
  isConfirming = false,
  isConfirmDisabled = false,
  cancelLabel,
  onCancel,
  secondaryAction,
  icon,
  children,
  fitsViewport = false,
}: StatusDialogProps) {
  const tone = STATUS_TONES[status]
  // `??` passes over null and undefined only, so `false` as `secondaryAction` hides the cancel
  // button even when there is a `cancelLabel`. With neither, the confirm button fills the row
  // alone.
  const secondary =
    secondaryAction ??
    (cancelLabel && (
      <Button variant="tinted" intent="basic" onClick={onCancel}>
        {cancelLabel}
      </Button>
    ))
  // For `fitsViewport` both this column and the box around the children need `min-h-0`; if either
  // kept its content's height, the box would not shrink and so would not scroll.
  return (
    <div
      data-status={status}
      className={cn('flex w-full flex-col items-center gap-6', fitsViewport && 'min-h-0')}
    >
      <div className="flex w-full flex-col items-center gap-4 text-center">
        <span
          className={cn(
            'grid size-12 place-items-center rounded-full bg-role/15 text-role',
            tone.disc,
          )}
        >
          <Icon size="lg">{icon ?? tone.icon}</Icon>
        </span>
        <div className="w-full">
          <DialogTitle className="group-has-data-dialog-close/dialog:px-10">{title}</DialogTitle>
          {description && (
            <DialogDescription className="mt-1.5 text-balance">{description}</DialogDescription>
          )}
        </div>
      </div>
      {children && (
        <div className={cn('w-full', fitsViewport && 'min-h-0 overflow-y-auto')}>{children}</div>
      )}
      <div className="flex w-full flex-wrap gap-2 *:min-w-fit *:flex-1">
        {secondary}
        <Button
          intent={tone.confirmIntent}
          isLoading={isConfirming}
          disabled={isConfirmDisabled}
          onClick={onConfirm}
        >
          {confirmLabel}
        </Button>
      </div>
    </div>
  )
}

/**
 * Shared with the responsive confirmation, so both look alike. The buttons here are no
 * `DialogFooter`, hence the `pb-6` against the smaller padding of a panel without one.
 */
export const statusPanelClass =
  'max-w-[min(420px,100vw-32px)] items-center p-6 pt-8 not-has-data-dialog-footer:pb-6'

export type StatusDialogModalProps = StatusDialogProps & {
  open?: boolean
  onOpenChange?: (open: boolean) => void
  closeLabel?: string
  raiseAboveModal?: boolean
  className?: string
  overlayClassName?: string
}

/**
 * Cancelling asks to close unless the caller gives `onCancel`, which then replaces that request.
 * The close button, Escape and the veil still go through `onOpenChange`.
 */
export function StatusDialogModal({
  open,
  onOpenChange,
  onCancel = () => onOpenChange?.(false),
  closeLabel,
  raiseAboveModal = false,
  className,
  overlayClassName,
  ...status
}: StatusDialogModalProps) {
  // Overlay and content are raised together, to 1401 and 1402, which keeps the panel above its own
  // veil. Otherwise no style is set and the classes decide.
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPortal>
        <DialogOverlay
          className={overlayClassName}
          style={raiseAboveModal ? { zIndex: RAISED_OVERLAY_LAYER } : undefined}
        />
        <DialogContent
          size="sm"
          className={cn(statusPanelClass, className)}
          style={raiseAboveModal ? { zIndex: RAISED_CONTENT_LAYER } : undefined}
        >
          <StatusDialog onCancel={onCancel} {...status} />
          {closeLabel && <CloseButton aria-label={closeLabel} className="top-3 right-3" />}
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}
