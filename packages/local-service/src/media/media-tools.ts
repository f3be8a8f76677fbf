import { execFile, spawn } from 'node:child_process'
import { availableParallelism } from 'node:os'
import { promisify } from 'node:util'

import {
  displayedFrameSize,
  type HdrColours,
  hdrColoursOf,
  rotationDegreesOf,
} from '@kavrix/desktop-media'
import { SAMPLE_RATE } from '@kavrix/speech'

import { type Fields, isFields } from '../server/fields.ts'
import { parseJson } from '../server/request.ts'

export type MediaFacts = {
  durationMs: number | null
  /** As shown, however the picture lies in the file. */
  width: number | null
  height: number | null
  fps: number | null
  hasAudio: boolean
  /** Whether the page's engine plays the picture as it is. */
  isPlayable: boolean
  /** The same of a file that is only to be heard. */
  isPlayableSound: boolean
  hdrColours?: HdrColours
}

export type MediaTools = {
  /** What ffprobe finds, or nothing when the file can't be read as media. */
  probe: (file: string, trust?: string[]) => Promise<MediaFacts | undefined>
  /** Runs ffmpeg, in a folder if one is given; fails with its last words. */
  convert: (args: string[], folder?: string) => Promise<void>
  /** The sound of a file as one channel for the listener, decoded no faster than it is read. */
  readSound: (file: string, signal?: AbortSignal) => AsyncIterable<Float32Array>
}

const MP4_FAMILY = 'mov,mp4,m4a,3gp,3g2,mj2'
const WEBM_FAMILY = 'matroska,webm'
const PCM = ['pcm_u8', 'pcm_s16le', 'pcm_s24le', 'pcm_s32le', 'pcm_f32le']
const COMPRESSED_SOUND = ['aac', 'mp3', 'opus', 'vorbis', 'flac']

/** Codecs that the engine reads, by ffprobe's name of the container. */
type Playable = Record<string, readonly string[]>

const PLAYABLE_PICTURES: Playable = {
  [MP4_FAMILY]: ['h264', 'av1', 'vp9'],
  [WEBM_FAMILY]: ['vp8', 'vp9', 'av1'],
}

const PLAYABLE_SOUNDS: Playable = {
  [MP4_FAMILY]: [...COMPRESSED_SOUND, ...PCM],
  [WEBM_FAMILY]: COMPRESSED_SOUND,
  mp3: ['mp3'],
  aac: ['aac'],
  wav: PCM,
  flac: ['flac'],
  ogg: ['opus', 'vorbis'],
}

type Turn = Parameters<typeof rotationDegreesOf>[0]

type ProbedStream = Turn & {
  codec_type?: string
  codec_name?: string
  pix_fmt?: string
  width?: number
  height?: number
  avg_frame_rate?: string
  color_transfer?: string
  color_primaries?: string
  color_space?: string
}

const run = promisify(execFile)

const READ_FORMATS = [
  'mov,matroska,avi,asf,flv,mpeg,mpegvideo,mpegts,mxf,ogg',
  'wav,mp3,flac,aac,aiff,ac3',
  'gif,apng,png_pipe,jpeg_pipe,webp_pipe,bmp_pipe',
]

/** For every file that came from outside: playlists and the like could name files around it. */
export const UNTRUSTED_INPUT = [
  '-protocol_whitelist',
  'file',
  '-format_whitelist',
  READ_FORMATS.join(),
]

/** Photos tell only there how they are turned. */
const FIRST_FRAME = ['-show_frames', '-read_intervals', '%+#1']

export function createMediaTools(signal: AbortSignal): MediaTools {
  const limit = createLimit(Math.max(1, Math.floor(availableParallelism() / 2)))

  /** A file written in slices names no duration: it ends with its last packet. */
  const durationFromPackets = async (input: string[]): Promise<number | null> => {
    const args = ['-v', 'error', '-show_entries', 'packet=pts_time,duration_time', '-of', 'csv=p=0']
    const { stdout } = await limit(() =>
      run('ffprobe', [...args, ...input], { signal, maxBuffer: 2 ** 26 }),
    )
    const end = stdout.split('\n').reduce((latest, line) => {
      const [start, length] = line.split(',').map(Number)
      return Math.max(latest, (start || 0) + (length || 0))
    }, 0)
    return end > 0 ? Math.round(end * 1_000) : null
  }

  async function* readSound(file: string, signal?: AbortSignal): AsyncGenerator<Float32Array> {
    const filter = `aresample=${SAMPLE_RATE}:async=1:first_pts=0`
    const output = ['-vn', '-ac', '1', '-af', filter, '-f', 'f32le', 'pipe:1']
    const args = ['-v', 'error', '-nostdin', ...UNTRUSTED_INPUT, '-i', file, ...output]
    const decoder = spawn('ffmpeg', args, { signal, stdio: ['ignore', 'pipe', 'ignore'] })
    // Its sound then ends early, as that of a damaged file does.
    decoder.on('error', () => undefined)
    let rest = Buffer.alloc(0)
    try {
      for await (const chunk of decoder.stdout) {
        const bytes = Buffer.concat([rest, chunk as Buffer])
        const whole = bytes.length - (bytes.length % Float32Array.BYTES_PER_ELEMENT)
        rest = bytes.subarray(whole)
        yield new Float32Array(new Uint8Array(bytes.subarray(0, whole)).buffer)
      }
    } finally {
      decoder.kill()
    }
  }

  return {
    readSound,
    probe: async (file, trust = UNTRUSTED_INPUT) => {
      const args = ['-v', 'error', '-show_streams', '-show_format', ...FIRST_FRAME, '-of', 'json']
      const found = await limit(() => run('ffprobe', [...args, ...trust, file], { signal }))
        .then(({ stdout }) => parseJson(stdout))
        .catch(() => undefined)
      const facts = isFields(found) ? factsOf(found) : undefined
      if (facts?.durationMs !== null || !(facts.isPlayable || facts.hasAudio)) return facts
      return { ...facts, durationMs: await durationFromPackets([...trust, file]).catch(() => null) }
    },
    convert: async (args, cwd) => {
      const shared = ['-v', 'error', '-nostdin', '-y']
      await limit(() => run('ffmpeg', [...shared, ...args], { cwd, signal, maxBuffer: 2 ** 24 }))
    },
  }
}

function shownSizeOf(
  { width, height, side_data_list: ofStream = [], tags }: ProbedStream = {},
  frames: unknown,
): Pick<MediaFacts, 'width' | 'height'> {
  if (!width || !height) return { width: null, height: null }
  const [first] = Array.isArray(frames) ? (frames as Turn[]) : []
  const side_data_list = [...ofStream, ...(first?.side_data_list ?? [])]
  const rotationDegrees = rotationDegreesOf({ side_data_list, tags })
  return displayedFrameSize({ width, height, rotationDegrees })
}

function factsOf(found: Fields): MediaFacts | undefined {
  const streams = Array.isArray(found.streams) ? (found.streams as ProbedStream[]) : []
  const video = streams.find(({ codec_type }) => codec_type === 'video')
  const audio = streams.find(({ codec_type }) => codec_type === 'audio')
  if (streams.length === 0) return undefined
  const format = isFields(found.format) ? found.format : {}
  const seconds = Number(format.duration)
  const isIn = (playable: Playable, stream?: ProbedStream): boolean =>
    playable[String(format.format_name)]?.includes(stream?.codec_name ?? '') === true
  const [frames = 0, per = 1] = (video?.avg_frame_rate ?? '0/1').split('/').map(Number)
  return {
    durationMs: Number.isFinite(seconds) ? Math.round(seconds * 1_000) : null,
    ...shownSizeOf(video, found.frames),
    fps: frames > 0 && per > 0 ? frames / per : null,
    hasAudio: audio !== undefined,
    isPlayable: isIn(PLAYABLE_PICTURES, video) && video?.pix_fmt === 'yuv420p',
    isPlayableSound: isIn(PLAYABLE_SOUNDS, audio),
    ...hdrColoursOf(video ?? {}),
  }
}

/** Lets so many tasks run at a time; the others wait their turn. */
function createLimit(most: number): <Result>(task: () => Promise<Result>) => Promise<Result> {
  const waiting: (() => void)[] = []
  let running = 0
  return async (task) => {
    if (running >= most) await new Promise<void>((resolve) => waiting.push(resolve))
    else running++
    try {
      return await task()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else running--
    }
  }
}
