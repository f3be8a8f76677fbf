import type { EngineConversion, StreamTreatment } from './engine-preparation.ts'
import type { ProbedVideo } from '../probing/ffprobe-output.ts'
import { FFMPEG_REPORTING } from '../processes/ffmpeg-progress.ts'
import { frameTimingArgs } from '../processes/frame-timing.ts'

/** Sides must be even for 4:2:0 pixels. */
const EVEN_DIMENSIONS_FILTER = 'scale=trunc(iw/2)*2:trunc(ih/2)*2'
const SQUARE_PIXELS_FILTER = 'scale=trunc(iw*sar/2)*2:trunc(ih/2)*2,setsar=1'

const H264_ENCODING = [
  '-c:v',
  'libx264',
  '-preset',
  'veryfast',
  '-crf',
  '18',
  '-pix_fmt',
  'yuv420p',
]

const VIDEO_ARGS: Record<StreamTreatment, (video?: ProbedVideo) => readonly string[]> = {
  copy: () => ['-c:v', 'copy'],
  encode: (video) => [
    '-vf',
    video?.hasOblongPixels ? SQUARE_PIXELS_FILTER : EVEN_DIMENSIONS_FILTER,
    ...frameTimingArgs(video?.hasNoAverageRate),
    ...H264_ENCODING,
  ],
}

const AUDIO_ARGS: Record<StreamTreatment, readonly string[]> = {
  copy: ['-c:a', 'copy'],
  encode: ['-c:a', 'aac', '-b:a', '192k'],
}

/** The capital V leaves out cover pictures, which are video streams too. */
const FIRST_STREAMS = ['-map', '0:V:0?', '-map', '0:a:0?']

export const engineMp4Args = (request: {
  input: string
  output: string
  conversion: EngineConversion
  video?: ProbedVideo
}): string[] => [
  ...FFMPEG_REPORTING,
  '-i',
  request.input,
  ...FIRST_STREAMS,
  ...VIDEO_ARGS[request.conversion.video](request.video),
  ...AUDIO_ARGS[request.conversion.audio],
  '-movflags',
  '+faststart',
  request.output,
]
