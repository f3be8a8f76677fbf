export class VideoDecoderStallError extends Error {
  override readonly name = 'VideoDecoderStallError'
  readonly code = 'decoder-stalled'
}

export class VideoDecoderCreationError extends Error {
  override readonly name = 'VideoDecoderCreationError'
}

export class VideoWaitStalledError extends Error {
  override readonly name = 'VideoWaitStalledError'
}
