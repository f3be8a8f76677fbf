/** Media decoding: any frame and any sound of any file, within the budgets of the device. */

export {
  addAudioPlanItem,
  audibleTicksAt,
  closeOfflineAudio,
  createAudioRuntime,
  createAudioTransport,
  disposeAudioRuntime,
  emptyAudioPlan,
  offlineAudioFormat,
  planOfflineAudio,
  renderVoicesOffline,
  updateAudioRuntime,
} from './audio/index.ts'
export type { AudioDemand, AudioPlan } from './audio/index.ts'
export {
  createHttpRangeSource,
  onBlockCacheError,
  onReadRetry,
  readSourceRange,
} from './bytes/index.ts'
export type { ByteSource } from './bytes/index.ts'
export {
  frameIndexAtTicks,
  frameTicks,
  mediaSpanTicks,
  openAudioAsset,
  openVideoIndex,
  samplesForFrames,
  trimMediaCaches,
} from './containers/index.ts'
export type { AudioSampleSource, TimedSample, VideoAsset } from './containers/index.ts'
export { collectCacheUsage, describeDevice } from './device/index.ts'
export type { MergedCacheUsage } from './device/index.ts'
export {
  audioSourceOf,
  createMediaOpener,
  findSilentAudioClips,
  isOpenedVideo,
  MissingMediaError,
} from './opening/index.ts'
export type {
  MediaLocation,
  MediaOpenError,
  MediaResolution,
  MissingMediaUse,
  OpenedMedia,
  ProjectMedia,
  SilentAudioClip,
} from './opening/index.ts'
export {
  beginPicturePass,
  createPicturePasses,
  disposePicturePasses,
  endPicturePass,
  readPictureFrame,
  registerGifLookahead,
} from './pictures/index.ts'
export type { PictureAsset } from './pictures/index.ts'
export { nextTask, settleWithSignal } from './tasks/index.ts'
export { configureTrace, onTraceBreach } from './trace/index.ts'
export {
  beginVideoDemandPass,
  createVideoFrameStore,
  disposeVideoFrameStore,
  endVideoDemandPass,
  frameCopyKey,
  nearestHeldFrame,
  registerVideoLookahead,
  requestVideoFrame,
  videoDecoderConfig,
  VideoDecoderStallError,
  waitForVideoFrame,
} from './video/index.ts'
export type {
  FrameCopy,
  FrameRegion,
  FrameRequest,
  HeldFrame,
  VideoDecoding,
  VideoFrameStore,
} from './video/index.ts'
