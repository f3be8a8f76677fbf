export { type FinishedRecording, type RecordedTake, takesToFiles } from './finished-recording.ts'
export {
  hasScriptGaps,
  partsTrack,
  type RecordedPart,
  totalDurationMs,
  type TrackGap,
  wordsExcerpt,
} from './parts.ts'
export type { startTake } from './take-recorder.ts'
export {
  type RecordingPhase,
  type RecordingSession,
  useRecordingSession,
} from './use-recording-session.ts'
