export { readBlobDuration } from './blob-duration.ts'
export { pickRecorderMimeType, recordingExtensionOf } from './recording-type.ts'
export {
  createStreamRecorder,
  MOBILE_TIMESLICE_MS,
  MOBILE_VIDEO_BITRATE,
  RECORD_TIMESLICE_MS,
} from './stream-recorder.ts'
export { createTickWorker } from './tick-worker.ts'
