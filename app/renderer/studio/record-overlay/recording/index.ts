export { useRecordingContext } from './recording-context.ts'
export type { RecordingHandlers, RecordingMediaSource } from './recording-files.ts'
export { RecordingProvider } from './recording-provider.tsx'
export type { RewindClip, RewindTrim } from './use-rewind.ts'
