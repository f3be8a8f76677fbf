/**
 * Error classes for failures around video decoding and media, each with a fixed name to tell them
 * apart; the stall error adds a code, and MediumError an asset id beside its cause.
 */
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

/** Names the medium whose picture or sound could not be had. */
export class MediumError extends Error {
  override readonly name = 'MediumError'
  readonly assetId: string

  constructor(message: string, assetId: string, cause: unknown) {
    super(message, { cause })
    this.assetId = assetId
  }
}
