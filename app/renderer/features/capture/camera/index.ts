export {
  CAMERA_CORNERS,
  type CameraCorner,
  cameraCornerRadius,
  cameraFrameOf,
  type CameraRect,
  cameraRectOf,
  type CameraShape,
  cameraShapeAspects,
  cropInsetsForAspect,
  resizeCameraRect,
} from './camera-geometry.ts'
export { CameraVideo } from './camera-video.tsx'
