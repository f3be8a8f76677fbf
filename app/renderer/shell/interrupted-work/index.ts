export { noteRunningWork, useRunningWorkNote, type WorkNote } from './running-work.ts'
export { useInterruptedWorkToast, useInterruptedWorkToasts } from './use-interrupted-work-toasts.ts'
