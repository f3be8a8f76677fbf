import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

/** What ffprobe and ffmpeg make of a video file. */
export type VideoVerdict = {
  /** As ffprobe lists them, with `nb_read_frames`. */
  streams: Record<string, string | number>[]
  /** What a full decode printed. Both programs exit with 0 even on a truncated file. */
  complaints: string
  keyFrames: number[]
  /** The seconds at which a silence ends. */
  soundStarts: number[]
  /** Every frame as RGBA, one after the other, in base64. */
  pixels: string
}

const run = (program: string, line: string, path: string) =>
  promisify(execFile)(
    program,
    line.split(' ').map((word) => (word === 'FILE' ? path : word)),
    { encoding: 'buffer', maxBuffer: 2 ** 30 },
  )

export async function judgeVideo(path: string): Promise<VideoVerdict> {
  const entries = 'stream:packet=codec_type,flags'
  const exactly = '-sws_flags accurate_rnd+full_chroma_int'
  const [probed, decoded, pictures, heard] = await Promise.all([
    run('ffprobe', `-v error -count_frames -show_entries ${entries} -of json FILE`, path),
    run('ffmpeg', '-v error -i FILE -f null -', path),
    run(
      'ffmpeg',
      `-v error -i FILE -fps_mode passthrough ${exactly} -f rawvideo -pix_fmt rgba -`,
      path,
    ),
    run('ffmpeg', '-copyts -i FILE -af silencedetect=noise=0.2:duration=0.1 -f null -', path),
  ])
  const { streams, packets } = JSON.parse(String(probed.stdout)) as Pick<
    VideoVerdict,
    'streams'
  > & {
    packets: { codec_type: string; flags: string }[]
  }
  return {
    streams,
    complaints: String(decoded.stderr),
    keyFrames: packets
      .filter((packet) => packet.codec_type === 'video')
      .flatMap(({ flags }, index) => (flags.includes('K') ? [index] : [])),
    soundStarts: [...String(heard.stderr).matchAll(/silence_end: ([\d.]+)/g)].map(([, at]) =>
      Number(at),
    ),
    pixels: pictures.stdout.toString('base64'),
  }
}
