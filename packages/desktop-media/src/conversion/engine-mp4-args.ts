import type { ProbedVideo } from '../probing/ffprobe-output.ts'
import { FFMPEG_REPORTING } from '../processes/ffmpeg-progress.ts'
import type { SoundFile } from './amr-sound.ts'
import type { EngineConversion, StreamTreatment } from './engine-preparation.ts'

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

const COPIED_VIDEO = ['-c:v', 'copy']

/** The last frame of a file that was cut off is there in part, and no decoder of a browser takes it. */
const WHOLE_FRAMES = ['-fflags', '+discardcorrupt']

const videoEncodingOf = ({ video, frameTiming = [], toneMapping = [] }: EngineMp4Request) => {
  const size = video?.hasOblongPixels ? SQUARE_PIXELS_FILTER : EVEN_DIMENSIONS_FILTER
  const filters = ['-vf', [size, ...toneMapping].join(',')]
  return [...filters, ...frameTiming, ...H264_ENCODING]
}

const AUDIO_ARGS: Record<StreamTreatment, readonly string[]> = {
  copy: ['-c:a', 'copy'],
  encode: ['-c:a', 'aac', '-b:a', '192k'],
}

/** The capital V leaves out cover pictures, which are video streams too. */
const FIRST_VIDEO = ['-map', '0:V:0?']

const soundInputOf = ({ path, delaySeconds }: SoundFile): string[] => [
  '-itsoffset',
  String(delaySeconds),
  '-i',
  path,
]

export type EngineMp4Request = {
  input: string
  output: string
  conversion: EngineConversion
  video?: ProbedVideo
  /** How the frames keep their own times. */
  frameTiming?: readonly string[]
  /** Filters that take a picture out of HDR. */
  toneMapping?: readonly string[]
  /** Holds the sound, when that of the input itself is not to be read. */
  sound?: SoundFile
}

export const engineMp4Args = (request: EngineMp4Request): string[] => {
  const { input, output, conversion, sound } = request
  return [
    ...FFMPEG_REPORTING,
    ...(conversion.video === 'copy' ? WHOLE_FRAMES : []),
    '-i',
    input,
    ...(sound ? soundInputOf(sound) : []),
    ...FIRST_VIDEO,
    '-map',
    sound ? '1:a:0' : '0:a:0?',
    ...(conversion.video === 'copy' ? COPIED_VIDEO : videoEncodingOf(request)),
    ...AUDIO_ARGS[conversion.audio],
    '-movflags',
    '+faststart',
    output,
  ]
}
