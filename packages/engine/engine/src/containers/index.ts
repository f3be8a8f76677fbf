export {
  audioSampleAt,
  firstAudioSampleAt,
  frameOfDecoderTimestamp,
  frameTicks,
  keyframeOfFrame,
  sampleOfFrame,
  sampleReadRange,
  samplesForFrames,
  unitsToMicroseconds,
} from './media-index.ts'
export type {
  AudioMediaIndex,
  AudioSampleTime,
  AudioTrack,
  MediaIndex,
  TimedSample,
  VideoMediaIndex,
  VideoPlanes,
  VideoTrack,
} from './media-index.ts'
export { alphaSampleOf, readAudioSample, readVideoSample, sampleNumberAt } from './sample-tables.ts'
export type { ByteSpan, VideoSample } from './sample-tables.ts'
export {
  frameIndexAtTicks,
  mediaSpanTicks,
  openMediaIndex,
  openVideoIndex,
  trimMediaCaches,
} from './open-media-index.ts'
export type { OpenRequest, VideoAsset } from './open-media-index.ts'
export { MediaUnsupportedError } from './read-video-metadata.ts'
export type { AudioChunk, RequestedSamples } from './audio-reads.ts'
export {
  audioSourceOfIndex,
  createAudioSampleSource,
  openAudioAsset,
} from './audio-files/audio-sample-source.ts'
export type { AudioSampleSource, ReadSamples } from './audio-files/audio-sample-source.ts'
export { AudioUndecodableError } from './audio-files/audio-undecodable-error.ts'
