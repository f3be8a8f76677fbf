export { type ChildProcesses, createChildProcesses } from './child-processes.ts'
export { takeFileLock } from './file-lock.ts'
export { findProgram, findProgramIn } from './find-program.ts'
export { threadAnswer } from './thread-answer.ts'
