export { RecordOverlayDialog, type RecordOverlayDialogProps } from './record-overlay-dialog.tsx'
export type { RewindTrim } from './recording/index.ts'
export { ExitConfirmDialog } from './screens/index.ts'
