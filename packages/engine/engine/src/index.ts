/** Media decoding: any frame and any sound of any file, within the budgets of the device. */

export {
  addAudioPlanItem,
  audibleTicksAt,
  AudioChannelMismatchError,
  audioCoversPosition,
  audioRuntimePosition,
  closeOfflineAudio,
  createAudioRuntime,
  createAudioTransport,
  disposeAudioRuntime,
  emptyAudioPlan,
  envelopeGainAt,
  normalizeAudioItem,
  offlineAudioFormat,
  outputLatencyAt,
  outputTimeAt,
  planOfflineAudio,
  renderVoicesOffline,
  resumeAudioOutput,
  updateAudioRuntime,
} from './audio/index.ts'
export type {
  AudioCapture,
  AudioDemand,
  AudioPlan,
  AudioPlanItem,
  AudioPlanItemInput,
  AudioRuntime,
  AudioRuntimeState,
  AudioRuntimeStatus,
  AudioTransport,
  OfflineAudioFormat,
  OfflineAudioPlan,
  RenderedBlock,
} from './audio/index.ts'
export {
  BlockCacheError,
  createHttpRangeSource,
  onBlockCacheError,
  RangeReadError,
  readSourceRange,
} from './bytes/index.ts'
export type { ByteRange, ByteSource } from './bytes/index.ts'
export {
  AudioUndecodableError,
  frameIndexAtTicks,
  frameTicks,
  MediaUnsupportedError,
  mediaSpanTicks,
  openAudioAsset,
  openVideoIndex,
  samplesForFrames,
  trimMediaCaches,
} from './containers/index.ts'
export type {
  AudioSampleSource,
  TimedSample,
  VideoAsset,
  VideoMediaIndex,
} from './containers/index.ts'
export {
  collectCacheUsage,
  describeDevice,
  getDeviceBudgets,
  registerCacheUsage,
  reportMaxTextureSize,
  reportStorageQuota,
  trackCacheUsage,
} from './device/index.ts'
export type {
  CacheResource,
  CacheUsage,
  DeviceBudgets,
  DeviceClass,
  DeviceDescription,
  MergedCacheUsage,
} from './device/index.ts'
export {
  audioSourceOf,
  checkCodecSupport,
  checkEngineSupport,
  createMediaOpener,
  findSilentAudioClips,
  isOpenedVideo,
  MissingMediaError,
} from './opening/index.ts'
export type {
  AudioAsset,
  CodecSupportIssue,
  EngineCapabilityIssue,
  LoadedLottie,
  LoadLottieAsset,
  LottieAsset,
  MediaLocation,
  MediaOpener,
  MediaOpenError,
  MediaResolution,
  MissingMediaUse,
  OpenedMedia,
  ProjectMedia,
  ResolveMedia,
  SilentAudioClip,
} from './opening/index.ts'
export {
  aheadTrace,
  awaitPictureFrame,
  beginPicturePass,
  createPicturePasses,
  disposePicturePasses,
  endPicturePass,
  openPictureFrames,
  readPictureFrame,
  registerGifLookahead,
} from './pictures/index.ts'
export type {
  GifLookahead,
  PictureAnswer,
  PictureAsset,
  PictureFrame,
  PictureKind,
  PicturePasses,
  UpcomingGifFrames,
} from './pictures/index.ts'
export { nextTask, settleWithSignal } from './tasks/index.ts'
export type { Settled } from './tasks/index.ts'
export {
  configureTrace,
  declareTraceEvents,
  flushTraceChunks,
  getTraceMode,
  onTraceBreach,
  setTraceConsumer,
  setTraceContext,
  traceBreach,
  TraceBreachError,
  traceEvent,
} from './trace/index.ts'
export type { TraceBreach, TraceChunk, TraceData, TraceMode } from './trace/index.ts'
export {
  beginVideoDemandPass,
  countBudgetLostFrames,
  createVideoFrameStore,
  decoderActiveAt,
  describeVideoFrameStatus,
  disposeVideoFrameStore,
  endVideoDemandPass,
  frameCopyKey,
  nearestHeldFrame,
  queueVideoFrame,
  registerVideoLookahead,
  requestVideoFrame,
  videoDecoderConfig,
  VideoDecoderStallError,
  VideoWaitStalledError,
  waitForVideoFrame,
} from './video/index.ts'
export type {
  CopyFrame,
  FrameAnswer,
  FrameCopy,
  FrameFailure,
  FrameRegion,
  FrameRequest,
  FrameSource,
  FrameTexture,
  HeldFrame,
  UpcomingFrames,
  VideoDecoding,
  VideoFrameStore,
  VideoLookahead,
  WaitOutcome,
} from './video/index.ts'
