export { NO_BACKGROUND, type RecorderBackground } from './draw-frame.ts'
export type { PendingSegment, RecordMode } from './recorder-state.ts'
export type { CaptureDevices } from './source-controls.ts'
export { type CanvasRecorder, useCanvasRecorder } from './use-canvas-recorder.ts'
