export { createChildProcesses, type ChildProcesses } from './child-processes.ts'
export { createDesktopPlatform, type DesktopPlatformOptions } from './desktop-platform.ts'
export type * from './platform.ts'
export { type Display, ensureDisplay } from './virtual-display.ts'
