import type { VideoAsset, VideoSample } from '../../containers/index.ts'
import type { CopyFrame, FrameCopy, FrameTexture } from '../state/frame-copies.ts'
import type { VideoDecoding } from '../state/video-decoding.ts'

export type DecodedOutput = {
  /** In microseconds, as the sample had it. */
  timestamp: number
  /** Reads the frame into memory, from where `copy` then takes it. Never fails. */
  readPixels?(): Promise<void>
  /** Also closes the decoded frame, whatever happens. */
  copy(copies: readonly FrameCopy[]): FrameTexture[]
  close(): void
}

export type DecoderEvents = {
  output(output: DecodedOutput): void
  /** A guess whether the next output, which has this time, will be copied. */
  isWanted(timestamp: number): boolean
  error(error: Error): void
  /** The decoder has taken a sample from its queue. */
  dequeue(): void
}

export type VideoDecoderHandle = {
  /** Platform decoders in use: two for pictures with transparency. */
  readonly decoders: number
  submit(sample: VideoSample, bytes: Uint8Array): void
  flush(): Promise<void>
  close(): void
  readonly decodeQueueSize: number
  readonly state: CodecState
}

export type ConfigureVideoDecoder = (
  asset: VideoAsset,
  decoding: VideoDecoding,
  copyFrame: CopyFrame,
  events: DecoderEvents,
  software: boolean,
) => VideoDecoderHandle
