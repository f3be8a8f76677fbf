export class LocalMediaError extends Error {
  override readonly name = 'LocalMediaError'
  /** The first: a file is no longer as it was on this computer. */
  readonly reason: 'media-unreadable' | 'upload-failed'

  constructor(reason: LocalMediaError['reason'], message: string, options?: ErrorOptions) {
    super(message, options)
    this.reason = reason
  }
}
