export { FRAMING_GAP, framingPreviewHeight, framingSourceAspect } from './framing-sizes.ts'
export { FramingSourceEditor } from './framing-source-editor.tsx'
