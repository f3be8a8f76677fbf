export { PreviewArea } from './preview-area.tsx'
export { ContentIssues, ENGINE_UNSUPPORTED } from './preview-messages.tsx'
export { useCanvasView } from './use-canvas-view.ts'
export { useMissingMediaMarks } from './use-missing-media-marks.ts'
