export * from './beats.ts'
export * from './pace.ts'
export * from './spoken-words.ts'
export * from './word-times.ts'
