export { VideoDecoderStallError, VideoWaitStalledError } from '../decoder-reports/index.ts'
export { requireVideoDecoder, videoDecoderConfig } from './decoding/configure-decoder.ts'
export { createVideoFrameStore, disposeVideoFrameStore } from './frames/create-frame-store.ts'
export {
  beginVideoDemandPass,
  endVideoDemandPass,
  registerVideoLookahead,
} from './frames/demand-pass.ts'
export {
  countBudgetLostFrames,
  decoderActiveAt,
  describeVideoFrameStatus,
  nearestHeldFrame,
} from './frames/frame-status.ts'
export { queueVideoFrame, requestVideoFrame } from './frames/request-frame.ts'
export { waitForVideoFrame } from './frames/wait-for-frame.ts'
export type { WaitOptions } from './frames/wait-for-frame.ts'
export { frameCopyKey } from './state/frame-copies.ts'
export type {
  CopyFrame,
  FrameCopy,
  FrameRegion,
  FrameSource,
  FrameTexture,
} from './state/frame-copies.ts'
export type {
  FrameAnswer,
  FrameFailure,
  FrameRequest,
  HeldFrame,
  UpcomingFrames,
  VideoFrameStore,
  VideoLookahead,
  WaitOutcome,
} from './state/frame-store.ts'
export type { VideoDecoding } from './state/video-decoding.ts'
