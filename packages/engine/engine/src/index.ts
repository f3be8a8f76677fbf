/** Media decoding: any frame and any sound of any file, within the budgets of the device. */

export {
  addAudioPlanItem,
  closeOfflineAudio,
  emptyAudioPlan,
  offlineAudioFormat,
  planOfflineAudio,
  renderVoicesOffline,
} from './audio/index.ts'
export type { AudioPlan } from './audio/index.ts'
export {
  createHttpRangeSource,
  onBlockCacheError,
  onReadRetry,
  readSourceRange,
} from './bytes/index.ts'
export {
  frameIndexAtTicks,
  frameTicks,
  mediaSpanTicks,
  openVideoIndex,
  samplesForFrames,
  trimMediaCaches,
} from './containers/index.ts'
export type { AudioSampleSource, TimedSample, VideoAsset } from './containers/index.ts'
export { MediumError } from './decoder-reports/index.ts'
export { describeDevice } from './device/index.ts'
export {
  audioSourceOf,
  createMediaOpener,
  findSilentAudioClips,
  isOpenedVideo,
  mediaLengthTicks,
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
export { nextTask, settleWithSignal } from './tasks/index.ts'
export { onTraceBreach } from './trace/index.ts'
export { videoDecoderConfig, VideoDecoderStallError } from './video/index.ts'
export type { VideoDecoding } from './video/index.ts'
