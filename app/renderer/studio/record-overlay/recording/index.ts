export { useRecordingContext } from './recording-context.ts'
export type { RecordingHandlers } from './recording-files.ts'
export { RecordingProvider } from './recording-provider.tsx'
export type { RewindTrim } from './use-rewind.ts'
