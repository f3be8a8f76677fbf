export { createChildProcesses, type ChildProcesses } from './child-processes.ts'
export type * from './platform.ts'
export { type Display, ensureDisplay } from './virtual-display.ts'
