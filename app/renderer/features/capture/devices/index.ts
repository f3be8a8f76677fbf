export {
  MOBILE_CAMERA_CONSTRAINTS,
  RECORD_AUDIO_CONSTRAINTS,
  RECORD_CAMERA_CONSTRAINTS,
  RECORD_SCREEN_CONSTRAINTS,
} from './capture-settings.ts'
export { logRefusal, requestDisplayCapture, tuneScreenTrack } from './display-capture.ts'
export {
  createHiddenVideoPair,
  type HiddenVideoPair,
  releaseHiddenVideoPair,
} from './hidden-video-pair.ts'
export {
  type DeviceIssue,
  deviceIssueOf,
  hasCameraAndMicPermission,
  useAutoStartWhenPermitted,
} from './permissions.ts'
export { type Facing, stopTracks, zoomRangeOf } from './streams.ts'
export { useCameraStream } from './use-camera-stream.ts'
export { useMediaDevices } from './use-media-devices.ts'
export { useScreenShare } from './use-screen-share.ts'
