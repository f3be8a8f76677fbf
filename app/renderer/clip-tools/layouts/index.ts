/** Layouts on the screen. Their arithmetic alone is in `geometry`. */

export { drawLayoutBackground, type LayoutFrame } from './draw-layout.ts'
export type { LayoutFraming } from './geometry/index.ts'
export { HighlightsFramingEditor } from './highlights-framing-editor.tsx'
export { HighlightsLayoutPicker, LayoutOptionButton } from './highlights-layout-picker.tsx'
export { fitCanvasToScreen, resizeCanvas } from './use-video-still-canvas.ts'
