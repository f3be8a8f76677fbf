export { createPauses, nextTask } from './pauses.ts'
export { settleWithSignal } from './settle-with-signal.ts'
