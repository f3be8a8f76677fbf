/** Frames and a plan of sounds as a fragmented MP4, written while it is encoded. */

export { encodeMp4 } from './encode-mp4.ts'
export { frameTimingOf } from './encode-request.ts'
export type {
  ExportProgress,
  ExportWarning,
  Mp4EncodeOutcome,
  RenderFrame,
} from './encode-request.ts'
export { abortSink, CANCELLED_REASON, errorOf, type OutputSink } from './output-sink.ts'
