export { canvasSizeForMedia, type CanvasSize, isSameOrientation } from './canvas-size.ts'
export { DemoThumbnail, type DemoThumbnailProps } from './demo-thumbnail.tsx'
export { type ImageOrientation, useImageOrientation } from './use-image-orientation.ts'
