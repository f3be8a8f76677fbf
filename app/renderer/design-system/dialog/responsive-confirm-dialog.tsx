/*
 * Shows a `StatusDialog` inside a `ResponsivePanel`: the open state, layers and close label go to
 * the panel, the rest to the content.
 */
import { ResponsivePanel } from './responsive-panel.tsx'
import { StatusDialog, type StatusDialogModalProps, statusPanelClass } from './status-dialog.tsx'

export type ResponsiveConfirmDialogProps = Omit<
  StatusDialogModalProps,
  'className' | 'overlayClassName'
> & { nested?: boolean | number }

/** A confirmation that becomes a bottom sheet on phones. */
export function ResponsiveConfirmDialog({
  open = false,
  onOpenChange,
  closeLabel,
  raiseAboveModal,
  nested,
  ...status
}: ResponsiveConfirmDialogProps) {
  // `status` is spread last, so a caller's own `onCancel` replaces the closing one and must then
  // close the panel itself.
  return (
    <ResponsivePanel
      open={open}
      onOpenChange={onOpenChange}
      nested={nested}
      raiseAboveModal={raiseAboveModal}
      sheetClassName="pt-4 pb-[max(24px,env(safe-area-inset-bottom))]"
      dialogClassName={statusPanelClass}
      closeLabel={closeLabel}
      closeClassName="top-3 right-3"
    >
      <StatusDialog onCancel={() => onOpenChange?.(false)} {...status} />
    </ResponsivePanel>
  )
}
