export { createPauses, nextTask } from './pauses.ts'
export { settleWithSignal } from './settle-with-signal.ts'
export type { Settled } from './settle-with-signal.ts'
