export {
  CAMERA_CORNERS,
  type CameraCorner,
  cameraCornerRadius,
  type CameraFrame,
  cameraFrameOf,
  type CameraRect,
  cameraRectOf,
  type CameraShape,
  cameraShapeAspects,
  cropInsetsForAspect,
  fitAspect,
  resizeCameraRect,
} from './camera-geometry.ts'
export { CameraVideo } from './camera-video.tsx'
