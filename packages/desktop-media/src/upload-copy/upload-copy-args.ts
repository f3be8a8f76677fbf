import type { FrameSize } from '../probing/frame-size.ts'
import { FFMPEG_REPORTING } from '../processes/ffmpeg-progress.ts'

const VIDEO_ENCODING = [
  '-c:v',
  'libx264',
  '-preset',
  'veryfast',
  '-crf',
  '30',
  '-pix_fmt',
  'yuv420p',
]
const AUDIO_ENCODING = ['-c:a', 'aac', '-b:a', '128k']

/** The capital V leaves out cover pictures, which are video streams too. */
const FIRST_STREAMS = ['-map', '0:V:0', '-map', '0:a:0?']

const WITHOUT_METADATA = ['-map_metadata', '-1']

export type UploadCopyShape = {
  size: FrameSize
  /** How the frames keep their own times. */
  frameTiming?: readonly string[]
  /** Filters that take a picture out of HDR. */
  toneMapping?: readonly string[]
}

export const uploadCopyArgs = (
  input: string,
  output: string,
  { size, frameTiming = [], toneMapping = [] }: UploadCopyShape,
): string[] => [
  ...FFMPEG_REPORTING,
  '-i',
  input,
  ...FIRST_STREAMS,
  ...WITHOUT_METADATA,
  '-vf',
  [`scale=${size.width}:${size.height}`, ...toneMapping].join(','),
  ...frameTiming,
  ...VIDEO_ENCODING,
  ...AUDIO_ENCODING,
  '-movflags',
  '+faststart',
  output,
]
