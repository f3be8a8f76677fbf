/*
 * Shows one confirmation in one of two containers. Until hydration is done, and on anything but a
 * phone, the props go unchanged to the modal; afterwards a phone gets the same question inside a
 * bottom sheet, where cancelling closes the sheet through `onOpenChange`.
 */
import {
  BottomSheet,
  StatusDialog,
  StatusDialogModal,
  type StatusDialogModalProps,
  useIsHydrated,
  useIsPhone,
} from '../../design-system/index.ts'

export type ResponsiveConfirmDialogProps = StatusDialogModalProps & { nested?: boolean | number }

/** A confirmation that becomes a bottom sheet on phones. */
export function ResponsiveConfirmDialog({
  nested = false,
  ...modal
}: ResponsiveConfirmDialogProps) {
  const isHydrated = useIsHydrated()
  const isPhone = useIsPhone()
  if (!isHydrated || !isPhone) return <StatusDialogModal {...modal} />

  // The three underscored props are taken out so that they do not reach StatusDialog with the
  // rest.
  const {
    open = false,
    onOpenChange = () => {},
    closeLabel: _closeLabel,
    raiseAboveModal: _raiseAboveModal,
    overlayClassName: _overlayClassName,
    className,
    ...status
  } = modal
  return (
    <BottomSheet open={open} onOpenChange={onOpenChange} nested={nested} className={className}>
      <div className="px-6 pt-4 pb-[max(24px,env(safe-area-inset-bottom))]">
        <StatusDialog onCancel={() => onOpenChange(false)} {...status} />
      </div>
    </BottomSheet>
  )
}
