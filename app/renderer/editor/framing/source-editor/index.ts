export { FRAMING_GAP, useFramingPreviewHeight } from './framing-sizes.ts'
export { FramingSourceEditor } from './framing-source-editor.tsx'
