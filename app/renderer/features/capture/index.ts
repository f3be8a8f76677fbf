export * from './camera/index.ts'
export * from './devices/index.ts'
export * from './prompter/index.ts'
export * from './recording/index.ts'
