export { ConfirmNameDialog, type ConfirmNameDialogProps } from './confirm-name-dialog.tsx'
export { CountedTextInput, type CountedTextInputProps } from './counted-text-input.tsx'
export {
  type FolderAction,
  FolderActionDialogs,
  type FolderActionDialogsProps,
} from './folder-action-dialogs.tsx'
export {
  FolderNameDialog,
  type FolderNameDialogProps,
  type FolderNameTarget,
} from './folder-name-dialog.tsx'
export {
  MoveToFolderPicker,
  type MoveToFolderPickerProps,
  type MoveTarget,
} from './move-to-folder-picker.tsx'
export { MAX_NAME_LENGTH } from './name-length.ts'
export { RenameDeleteDialogs } from './rename-delete-dialogs.tsx'
export { type NameValidation, RenameDialog, type RenameDialogProps } from './rename-dialog.tsx'
export {
  ResponsiveConfirmDialog,
  type ResponsiveConfirmDialogProps,
} from './responsive-confirm-dialog.tsx'
export { useFolderDialogs } from './use-folder-dialogs.tsx'
export { useHeldWhileClosing } from './use-held-while-closing.ts'
export { useSingleTask } from './use-single-task.ts'
