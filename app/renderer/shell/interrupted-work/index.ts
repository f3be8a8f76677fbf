export { useRunningWorkNote } from './running-work.ts'
export { useInterruptedWorkToasts } from './use-interrupted-work-toasts.ts'
