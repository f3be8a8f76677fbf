import { z } from 'zod'

import type { HdrColours } from '../processes/tone-mapping.ts'
import { parseToolJson } from '../processes/tool-json.ts'
import type { Mp4Edits } from './mp4-edits.ts'

const streamSchema = z.object({
  codec_type: z.string().optional(),
  codec_name: z.string().optional(),
  profile: z.string().optional(),
  pix_fmt: z.string().optional(),
  width: z.number().optional(),
  height: z.number().optional(),
  sample_aspect_ratio: z.string().optional(),
  color_space: z.string().optional(),
  color_transfer: z.string().optional(),
  color_primaries: z.string().optional(),
  avg_frame_rate: z.string().optional(),
  r_frame_rate: z.string().optional(),
  channels: z.number().optional(),
  sample_rate: z.string().optional(),
  start_time: z.string().optional(),
  disposition: z
    .object({ attached_pic: z.number().optional(), timed_thumbnails: z.number().optional() })
    .optional(),
  side_data_list: z.array(z.object({ rotation: z.number().optional() })).optional(),
  tags: z.object({ rotate: z.string().optional() }).optional(),
})

const formatSchema = z.object({
  format_name: z.string(),
  start_time: z.string().optional(),
  duration: z.string().optional(),
  tags: z.object({ major_brand: z.string().optional() }).optional(),
})

const ffprobeOutputSchema = z.object({
  streams: z.array(streamSchema),
  format: formatSchema,
})

type FfprobeStream = z.output<typeof streamSchema>
type FfprobeFormat = z.output<typeof formatSchema>

export type MediaContainer = 'mp4' | 'mov' | 'webm' | 'matroska' | 'other'

export type ProbedVideo = {
  codec: string
  pixelFormat?: string
  /** The stored size, before any rotation. */
  width: number
  height: number
  rotationDegrees: number
  fps?: number
  /** As in a live recording; `fps` may then be no more than the precision of its time stamps. */
  hasNoAverageRate?: boolean
  /** As old camcorders store them: the picture is shown wider or narrower than its stored size. */
  hasOblongPixels?: boolean
  /** Decoding cannot begin afresh at the first picture, or at a keyframe after it. */
  hasOpenKeyframes?: boolean
  /** Two pictures are to be shown at one time. Known of MP4 and QuickTime files alone. */
  hasEqualTimes?: boolean
  /** Present when the picture is in HDR. */
  hdrColours?: HdrColours
}

export type ProbedAudio = {
  codec: string
  /** The codec's own profile, such as "LC" of AAC. */
  profile?: string
  channels: number
  sampleRate: number
  /** How long after the file's beginning the sound begins. */
  delaySeconds: number
}

export type MediaProbe = {
  container: MediaContainer
  formatName: string
  durationSeconds?: number
  video?: ProbedVideo
  audio?: ProbedAudio
  /** More than one video or more than one sound track. */
  hasSpareTracks?: boolean
  /** When the first picture or sound comes: in pieces of live streams, where the piece was. */
  startSeconds?: number
  /** The end that the file promises is missing. Known of MP4 and QuickTime files with H.264. */
  isCutOff?: boolean
  edits?: Mp4Edits
}

const QUICKTIME_BRAND = 'qt'

export const WEBM_VIDEO_CODECS: readonly string[] = ['vp8', 'vp9', 'av1']
export const WEBM_AUDIO_CODECS: readonly string[] = ['opus', 'vorbis']

export const finiteNumber = (text: string | undefined): number | undefined => {
  const value = text === undefined || text.trim() === '' ? Number.NaN : Number(text)
  return Number.isFinite(value) ? value : undefined
}

const ratioOf = (text: string | undefined, separator: string): number | undefined => {
  const [numerator, denominator] = text?.split(separator) ?? []
  if (!numerator || !denominator) return undefined
  const ratio = Number(numerator) / Number(denominator)
  return Number.isFinite(ratio) && ratio > 0 ? ratio : undefined
}

const frameRateOf = (text: string | undefined): number | undefined => ratioOf(text, '/')

/** Encoders that round a side to an even number leave a trace in the ratio that nobody can see. */
const VISIBLE_DISTORTION = 0.02

const hasOblongPixels = ({ sample_aspect_ratio: ratio }: FfprobeStream): boolean =>
  Math.abs((ratioOf(ratio, ':') ?? 1) - 1) > VISIBLE_DISTORTION

const HDR_TRANSFERS = ['arib-std-b67', 'smpte2084']

/** ffprobe's names for colours that ffmpeg's filters refuse. */
const NO_COLOURS = ['unknown', 'reserved', 'smpte2085']

const coloursOr = (usual: string, name = usual): string =>
  NO_COLOURS.includes(name) ? usual : name

export const hdrColoursOf = (
  stream: Pick<FfprobeStream, 'color_transfer' | 'color_primaries' | 'color_space'>,
): Pick<ProbedVideo, 'hdrColours'> => {
  const { color_transfer: transfer = '', color_primaries, color_space } = stream
  if (!HDR_TRANSFERS.includes(transfer)) return {}
  const primaries = coloursOr('bt2020', color_primaries)
  return { hdrColours: { primaries, matrix: coloursOr('bt2020nc', color_space) } }
}

export const rotationDegreesOf = (stream: Pick<FfprobeStream, 'side_data_list' | 'tags'>): number =>
  stream.side_data_list?.find(({ rotation }) => rotation !== undefined)?.rotation ??
  finiteNumber(stream.tags?.rotate) ??
  0

/** A cover or thumbnail is stored as a video stream of one picture. */
const isVideo = (stream: FfprobeStream): boolean =>
  stream.codec_type === 'video' && stream.disposition?.attached_pic !== 1

/** Pictures of chapters count as covers, but lie in a video track of their own. */
const hasVideoTrack = (stream: FfprobeStream): boolean =>
  isVideo(stream) || stream.disposition?.timed_thumbnails === 1

const isAudio = (stream: FfprobeStream): boolean => stream.codec_type === 'audio'

/** Some programs state the precision of a live recording's time stamps as its rate. */
const PRECISION_OF_TIME_STAMPS = 1000

const videoStreamOf = (streams: readonly FfprobeStream[]): ProbedVideo | undefined => {
  const stream = streams.find(isVideo)
  if (!stream?.codec_name) return undefined
  const averageRate = frameRateOf(stream.avg_frame_rate)
  return {
    codec: stream.codec_name,
    pixelFormat: stream.pix_fmt,
    width: stream.width ?? 0,
    height: stream.height ?? 0,
    rotationDegrees: rotationDegreesOf(stream),
    fps: averageRate ?? frameRateOf(stream.r_frame_rate),
    ...((averageRate ?? PRECISION_OF_TIME_STAMPS) >= PRECISION_OF_TIME_STAMPS && {
      hasNoAverageRate: true,
    }),
    ...(hasOblongPixels(stream) && { hasOblongPixels: true }),
    ...hdrColoursOf(stream),
  }
}

const audioStreamOf = (
  streams: readonly FfprobeStream[],
  format: FfprobeFormat,
): ProbedAudio | undefined => {
  const stream = streams.find(isAudio)
  if (!stream?.codec_name) return undefined
  return {
    codec: stream.codec_name,
    profile: stream.profile,
    channels: stream.channels ?? 0,
    sampleRate: finiteNumber(stream.sample_rate) ?? 0,
    delaySeconds: (finiteNumber(stream.start_time) ?? 0) - (finiteNumber(format.start_time) ?? 0),
  }
}

const containerOf = (
  format: FfprobeFormat,
  video: ProbedVideo | undefined,
  audio: ProbedAudio | undefined,
): MediaContainer => {
  const names = format.format_name.split(',')
  if (names.includes('mp4')) {
    const brand = format.tags?.major_brand?.trim()
    return brand === undefined || brand === QUICKTIME_BRAND ? 'mov' : 'mp4'
  }
  if (!names.includes('webm')) return 'other'
  const isWebm =
    (!video || WEBM_VIDEO_CODECS.includes(video.codec)) &&
    (!audio || WEBM_AUDIO_CODECS.includes(audio.codec))
  return isWebm ? 'webm' : 'matroska'
}

const startSecondsOf = (streams: readonly FfprobeStream[]): number | undefined => {
  const starts = [streams.find(isVideo), streams.find(isAudio)].flatMap(
    (stream) => finiteNumber(stream?.start_time) ?? [],
  )
  return starts.length > 0 ? Math.min(...starts) : undefined
}

export const parseFfprobeOutput = (text: string): MediaProbe => {
  const { streams, format } = parseToolJson('ffprobe', text, ffprobeOutputSchema)
  const video = videoStreamOf(streams)
  const audio = audioStreamOf(streams, format)
  return {
    container: containerOf(format, video, audio),
    formatName: format.format_name,
    durationSeconds: finiteNumber(format.duration),
    video,
    audio,
    startSeconds: startSecondsOf(streams),
    hasSpareTracks: streams.filter(hasVideoTrack).length > 1 || streams.filter(isAudio).length > 1,
  }
}
