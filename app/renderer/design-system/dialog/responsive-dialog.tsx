/*
 * Gives a `ResponsivePanel` a hidden title and passes the other props on under the panel's names.
 * The open state stays with the caller, who must act on `onOpenChange`.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import type { DialogContentProps } from './dialog.tsx'
import { DrawerTitle } from './drawer.tsx'
import { ResponsivePanel } from './responsive-panel.tsx'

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
  children,
  closeButtonAriaLabel,
  contentSize,
  contentClassName,
  title,
  ...panel
}: ResponsiveDialogProps) {
  const { t } = useTranslation('common')
  // The title is rendered even when none is given, so the panel has a name to announce. Only a
  // missing title falls back to the translation; an empty string is kept.
  return (
    <ResponsivePanel
      {...panel}
      dialogSize={contentSize}
      dialogClassName={contentClassName}
      closeLabel={closeButtonAriaLabel}
    >
      <DrawerTitle className="sr-only">{title ?? t('accessibility.dialog')}</DrawerTitle>
      {children}
    </ResponsivePanel>
  )
}
