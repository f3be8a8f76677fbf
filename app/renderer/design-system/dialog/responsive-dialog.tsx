import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { useIsHydrated, useIsPhone } from '../media-query.ts'
import { BottomSheet } from './bottom-sheet.tsx'
import {
  CloseButton,
  Dialog,
  DialogContent,
  type DialogContentProps,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
} from './dialog.tsx'
import { RAISED_CONTENT_LAYER, RAISED_OVERLAY_LAYER } from './layers.ts'

export type ResponsiveDialogProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  children: ReactNode
  closeButtonAriaLabel?: string
  contentSize?: DialogContentProps['size']
  contentClassName?: string
  raiseAboveModal?: boolean
  overlayBackdropBlur?: boolean
  /** Read by screen readers. */
  title?: string
  nested?: boolean | number
}

/** A centred dialog that becomes a bottom sheet on phones. */
export function ResponsiveDialog({
  open,
  onOpenChange,
  children,
  closeButtonAriaLabel,
  contentSize = 'sm',
  contentClassName,
  raiseAboveModal = false,
  overlayBackdropBlur = false,
  title,
  nested = false,
}: ResponsiveDialogProps) {
  const { t } = useTranslation('common')
  const isHydrated = useIsHydrated()
  const isPhone = useIsPhone()
  if (isHydrated && isPhone) {
    return (
      <BottomSheet open={open} onOpenChange={onOpenChange} nested={nested} title={title}>
        <div className="flex flex-col p-6">{children}</div>
      </BottomSheet>
    )
  }
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPortal>
        <DialogOverlay
          backdropBlur={overlayBackdropBlur}
          style={raiseAboveModal ? { zIndex: RAISED_OVERLAY_LAYER } : undefined}
        />
        <DialogContent
          size={contentSize}
          className={contentClassName}
          style={raiseAboveModal ? { zIndex: RAISED_CONTENT_LAYER } : undefined}
        >
          <DialogTitle className="sr-only">{title ?? t('accessibility.dialog')}</DialogTitle>
          {children}
          {closeButtonAriaLabel && <CloseButton aria-label={closeButtonAriaLabel} />}
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}
