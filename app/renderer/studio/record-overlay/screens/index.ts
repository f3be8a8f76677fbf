export { ExitConfirmDialog } from './exit-confirm-dialog.tsx'
export { ModeScreen } from './mode-screen.tsx'
export { RecorderScreen } from './recorder-screen.tsx'
