export { CanvasCaptionBox } from './canvas-caption-box.tsx'
