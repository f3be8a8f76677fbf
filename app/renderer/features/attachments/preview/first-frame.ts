import { secondsToTicks, ticksToSeconds } from '@kavrix/editor-document'
import {
  frameIndexAtTicks,
  frameTicks,
  readSourceRange,
  samplesForFrames,
  type TimedSample,
  type VideoAsset,
  videoDecoderConfig,
  VideoDecoderStallError,
} from '@kavrix/engine'

const SEARCH_WINDOW_SECONDS = 1
const STALL_LIMIT_MS = 8000

class VideoFrameMissingError extends Error {
  override readonly name = 'VideoFrameMissingError'
  readonly code = 'no-frame-at-time'

  constructor(seconds: number) {
    super(`The video has no frame to show at ${seconds}s`)
  }
}

export type FrameDecoding = {
  createDecoder?: (callbacks: VideoDecoderInit) => VideoDecoder
  stallLimitMs?: number
}

type FrameRequest = FrameDecoding & { signal: AbortSignal }

const microsecondsOf = (ticks: number): number => Math.round(ticksToSeconds(ticks) * 1_000_000)

/** The first frame that decodes at or shortly after a time. The caller closes it. */
export async function readFrameAt(
  video: VideoAsset,
  seconds: number,
  request: FrameRequest,
): Promise<VideoFrame> {
  const frameAt = (time: number) =>
    frameIndexAtTicks(video, video.mediaStartTicks + secondsToTicks(time))
  const first = frameAt(seconds)
  const firstTimestamp = microsecondsOf(frameTicks(video, first))
  const samples = samplesForFrames(video, first, frameAt(seconds + SEARCH_WINDOW_SECONDS))

  for (const group of keyframeGroupsOf(samples)) {
    const chunks = await readChunks(video, group, request.signal)
    const decode = (acceleration: HardwareAcceleration) =>
      decodeFirstFrame(video, { ...request, chunks, firstTimestamp, acceleration })
    const frame = await decode('no-preference').catch((error: unknown) => {
      if (!(error instanceof VideoDecoderStallError)) throw error
      console.warn('The video decoder stalled; reading the frames again in software', error)
      return decode('prefer-software')
    })
    if (frame) return frame
  }
  throw new VideoFrameMissingError(seconds)
}

function keyframeGroupsOf(samples: TimedSample[]): TimedSample[][] {
  const groups: TimedSample[][] = []
  for (const sample of samples) {
    if (sample.isKeyframe || groups.length === 0) groups.push([])
    groups.at(-1)!.push(sample)
  }
  return groups
}

async function readChunks({ source }: VideoAsset, group: TimedSample[], signal: AbortSignal) {
  const start = group.reduce((least, { offset }) => Math.min(least, offset), Infinity)
  const end = group.reduce((most, { offset, size }) => Math.max(most, offset + size), 0)
  const bytes = await readSourceRange(source, { offset: start, length: end - start }, { signal })
  return group.map(
    ({ offset, size, ticks, isKeyframe }) =>
      new EncodedVideoChunk({
        type: isKeyframe ? 'key' : 'delta',
        timestamp: microsecondsOf(ticks),
        data: bytes.subarray(offset - start, offset - start + size),
      }),
  )
}

type DecodeRun = FrameRequest & {
  chunks: EncodedVideoChunk[]
  /** Earlier frames are decoded only because later ones refer to them. */
  firstTimestamp: number
  acceleration: HardwareAcceleration
}

async function decodeFirstFrame(video: VideoAsset, run: DecodeRun): Promise<VideoFrame | null> {
  const {
    signal,
    stallLimitMs = STALL_LIMIT_MS,
    createDecoder = (init) => new VideoDecoder(init),
  } = run
  signal.throwIfAborted()
  const config = { ...videoDecoderConfig(video, 'latency'), hardwareAcceleration: run.acceleration }
  const { promise, resolve, reject } = Promise.withResolvers<VideoFrame | null>()
  const abort = () => reject(signal.reason)
  let watchdog: ReturnType<typeof setTimeout> | undefined
  let isOver = false

  function noteProgress(): void {
    clearTimeout(watchdog)
    if (isOver) return
    watchdog = setTimeout(() => reject(stallErrorOf(video.key, config, stallLimitMs)), stallLimitMs)
  }

  const decoder = createDecoder({
    error: reject,
    output(frame) {
      noteProgress()
      if (isOver || frame.timestamp < run.firstTimestamp) return frame.close()
      isOver = true
      resolve(frame)
    },
  })
  try {
    signal.addEventListener('abort', abort)
    decoder.ondequeue = noteProgress
    decoder.configure(config)
    for (const chunk of run.chunks) decoder.decode(chunk)
    noteProgress()
    decoder.flush().then(() => resolve(null), reject)
    return await promise
  } finally {
    isOver = true
    clearTimeout(watchdog)
    signal.removeEventListener('abort', abort)
    if (decoder.state !== 'closed') decoder.close()
  }
}

function stallErrorOf(key: string, config: VideoDecoderConfig, limitMs: number): Error {
  const { codec, codedWidth = 0, codedHeight = 0, hardwareAcceleration } = config
  return new VideoDecoderStallError(
    `Video decoder of ${key} (${codec} ${codedWidth}x${codedHeight}, ${hardwareAcceleration}) output no frame for ${limitMs} ms while waiting for a flush`,
  )
}
