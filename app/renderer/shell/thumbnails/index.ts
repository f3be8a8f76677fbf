export { canvasSizeForMedia, type CanvasSize, isSameOrientation } from './canvas-size.ts'
export { DemoThumbnail } from './demo-thumbnail.tsx'
