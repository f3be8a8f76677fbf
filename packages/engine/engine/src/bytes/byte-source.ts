export type ByteRange = { offset: number; length: number }

export type ReadOptions = {
  signal?: AbortSignal
  /** Called once, as soon as the answer has begun. */
  firstByte?: () => void
}

/** Random access to the bytes of one media file. */
export type ByteSource = {
  /** Two sources with the same id hold the same bytes. */
  readonly id: string
  /** Reads with the same link share one admission queue; without it the id is used. */
  readonly link?: string
  readonly size?: number
  read(range: ByteRange, options?: ReadOptions): Promise<Uint8Array>
  /**
   * The same out of one answer, a piece after the other: much faster than ranges for a file that is
   * read from end to end. A piece holds until the next one is asked for; one that is cut short is the
   * last.
   */
  readPieces?(
    range: ByteRange,
    pieceBytes: number,
    options?: ReadOptions,
  ): AsyncGenerator<Uint8Array>
  probeSize?(options?: { signal?: AbortSignal }): Promise<number>
  close?(): void
}

export type SizedSource = ByteSource & { size: number }

export class RangeReadError extends Error {
  override readonly name = 'RangeReadError'
  readonly retryable: boolean
  readonly code?: 'range-ignored'

  constructor(
    message: string,
    options: { retryable: boolean; code?: 'range-ignored'; cause?: unknown },
  ) {
    super(message, { cause: options.cause })
    this.retryable = options.retryable
    if (options.code) this.code = options.code
  }
}

/** Every operation that takes a range checks it first. */
export const checkRange = ({ offset, length }: ByteRange, size?: number): void => {
  if (!Number.isSafeInteger(offset) || offset < 0) throw new Error(`Invalid range offset ${offset}`)
  if (!Number.isSafeInteger(length) || length <= 0) {
    throw new Error(`Invalid range length ${length}`)
  }
  const end = offset + length
  if (size !== undefined && end > size) {
    throw new Error(`Range ${offset}..${end} exceeds source size ${size}`)
  }
}
