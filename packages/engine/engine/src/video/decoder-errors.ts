/**
 * Gives decoder stalls their own error class and a fixed code.
 */
export class VideoDecoderStallError extends Error {
  override readonly name = 'VideoDecoderStallError'
  readonly code = 'decoder-stalled'
}
