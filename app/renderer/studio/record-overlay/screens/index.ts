export { ExitConfirmDialog } from './exit-confirm-dialog.tsx'
export { ModeScreen } from './mode-screen.tsx'
export { formatRecordClock } from './record-clock.ts'
export { RecorderScreen } from './recorder-screen.tsx'
