export { CanvasOverlay } from './canvas-overlay.tsx'
