export { trackRecordingAdded } from './recording-tracking.ts'
export { type RecordingProject, useRecordingProject } from './use-recording-project.ts'
