export { type ChildProcesses, createChildProcesses } from './child-processes.ts'
export { findProgram, findProgramIn } from './find-program.ts'
