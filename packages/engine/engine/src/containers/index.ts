export {
  frameOfDecoderTimestamp,
  frameTicks,
  sampleOfFrame,
  sampleReadRange,
  samplesForFrames,
  unitsToMicroseconds,
} from './media-index.ts'
export type { AudioSampleTime, TimedSample, VideoMediaIndex } from './media-index.ts'
export { readAacDescription } from './mp4/audio-configuration.ts'
export { alphaSampleOf, readVideoSample, sampleNumberAt } from './sample-tables.ts'
export type { VideoSample } from './sample-tables.ts'
export {
  frameIndexAtTicks,
  mediaSpanTicks,
  openVideoIndex,
  trimMediaCaches,
} from './open-media-index.ts'
export type { VideoAsset } from './open-media-index.ts'
export { MediaUnsupportedError } from './read-video-metadata.ts'
export type { AudioChunk } from './audio-reads.ts'
export { audioSourceOfIndex, openAudioAsset } from './audio-files/audio-sample-source.ts'
export type { AudioSampleSource } from './audio-files/audio-sample-source.ts'
export { AudioUndecodableError } from './audio-files/audio-undecodable-error.ts'
