export { VideoDecoderStallError } from '../decoder-reports/index.ts'
export { videoDecoderConfig } from './decoding/configure-decoder.ts'
export { createVideoFrameStore, disposeVideoFrameStore } from './frames/create-frame-store.ts'
export {
  beginVideoDemandPass,
  endVideoDemandPass,
  registerVideoLookahead,
} from './frames/demand-pass.ts'
export { forgetVideoFailures } from './frames/forget-failures.ts'
export {
  countBudgetLostFrames,
  decoderActiveAt,
  describeVideoFrameStatus,
  nearestHeldFrame,
} from './frames/frame-status.ts'
export { queueVideoFrame, requestVideoFrame } from './frames/request-frame.ts'
export { waitForVideoFrame } from './frames/wait-for-frame.ts'
export { dropUnneededFrames } from './planning/frame-room.ts'
export { frameCopyKey } from './state/frame-copies.ts'
export type { CopyFrame, FrameCopy, FrameSource, FrameTexture } from './state/frame-copies.ts'
export type {
  FrameRequest,
  HeldFrame,
  VideoFrameStore,
  VideoLookahead,
} from './state/frame-store.ts'
export type { VideoDecoding } from './state/video-decoding.ts'
