export * from './kept-time.ts'
