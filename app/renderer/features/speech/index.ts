export * from './speech-recognizer.ts'
