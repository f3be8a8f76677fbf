export {
  Button,
  ButtonExport,
  type ButtonProps,
  IconButton,
  type IconButtonProps,
} from './button/button.tsx'
export { buttonVariants } from './button/button-variants.ts'
export { BottomSheet, type BottomSheetProps } from './dialog/bottom-sheet.tsx'
export * from './dialog/dialog.tsx'
export { dialogHistory } from './dialog/dialog-history.ts'
export * from './dialog/drawer.tsx'
export { nestedSheetLayers, RAISED_CONTENT_LAYER, RAISED_OVERLAY_LAYER } from './dialog/layers.ts'
export { ResponsiveDialog, type ResponsiveDialogProps } from './dialog/responsive-dialog.tsx'
export * from './dialog/status-dialog.tsx'
export { useDialogOpenState, useHistoryBackedDialog } from './dialog/use-history-backed-dialog.ts'
export { Icon, type IconProps } from './icon.tsx'
export * from './media-query.ts'
export { createSlot, Slot, Slottable } from './slot.tsx'
export { Spinner, type SpinnerProps } from './spinner.tsx'
export { cn, tv, type VariantProps } from './variants.ts'
