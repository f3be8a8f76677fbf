export { checkCodecSupport } from './codec-support.ts'
export type { CodecSupportIssue } from './codec-support.ts'
export { createMediaOpener } from './create-media-opener.ts'
export type { MediaOpener } from './create-media-opener.ts'
export { checkEngineSupport } from './engine-support.ts'
export type { EngineCapabilityIssue } from './engine-support.ts'
export { MissingMediaError } from './missing-media-error.ts'
export type { MissingMediaUse } from './missing-media-error.ts'
export type { LoadLottieAsset, MediaLocation } from './open-media-asset.ts'
export type {
  MediaOpenError,
  MediaResolution,
  ProjectMedia,
  ResolveMedia,
} from './open-project-media.ts'
export { audioSourceOf, isOpenedVideo } from './opened-media.ts'
export type { AudioAsset, LoadedLottie, LottieAsset, OpenedMedia } from './opened-media.ts'
export { findSilentAudioClips } from './silent-audio-clips.ts'
export type { SilentAudioClip } from './silent-audio-clips.ts'
