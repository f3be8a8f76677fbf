import { pickRecorderMimeType } from './recording-type.ts'

const RECORD_VIDEO_BITRATE = 15_000_000
const RECORD_AUDIO_BITRATE = 256_000
export const MOBILE_VIDEO_BITRATE = 8_000_000

/** Not yet started. Throws only where the platform can make no recorder at all. */
export function createStreamRecorder(
  stream: MediaStream,
  { videoBitsPerSecond = RECORD_VIDEO_BITRATE } = {},
): MediaRecorder {
  const rates = {
    videoBitsPerSecond,
    audioBitsPerSecond: stream.getAudioTracks().length > 0 ? RECORD_AUDIO_BITRATE : undefined,
  }
  for (const mimeType of [pickRecorderMimeType(stream), 'video/webm']) {
    try {
      return new MediaRecorder(stream, { ...rates, mimeType })
    } catch {
      continue
    }
  }
  return new MediaRecorder(stream)
}
