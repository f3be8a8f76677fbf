/** Small pictures of a clip on plain canvases. */

export { wrapCanvasWords } from './canvas-text.ts'
export { useLoadedCaptionFont } from './captions/caption-fonts.ts'
export { type CaptionStyleRecord, captionStyleRecordOf } from './captions/caption-style-record.ts'
export {
  type ClipPreviewOptions,
  createClipPreviewPainter,
  PREVIEW_HEIGHT,
  PREVIEW_WIDTH,
} from './clip-preview-painter.ts'
