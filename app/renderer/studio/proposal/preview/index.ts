export { CameraPreview } from './camera-preview.tsx'
export {
  CameraPermissionOverlay,
  CountdownOverlay,
  LimitPill,
  StatusPill,
} from './preview-overlays.tsx'
