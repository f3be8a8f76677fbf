/** Between the page and the worker that hosts its audio decoders; every decoder has an id. */

export type EncodedAudio = {
  /** Microseconds, like all times of decoders. */
  timestamp: number
  duration?: number
  data: ArrayBuffer
}

export type DecoderRequest = { id: number } & (
  | { type: 'configure'; config: AudioDecoderConfig }
  | { type: 'decode'; chunk: EncodedAudio }
  | { type: 'flush'; flush: number }
  | { type: 'close' }
)

export type DecodedAudio = {
  timestamp: number
  frames: number
  channels: number
  sampleRate: number
  /** 32-bit floats, one channel after the other. */
  data: ArrayBuffer
}

export type DecoderReply = { id: number } &
  /** The worker's code is there; for no decoder in particular. */
  (
    | { type: 'started' }
    | { type: 'progress'; outputs: DecodedAudio[]; consumed: number }
    | { type: 'flushed'; flush: number }
    | { type: 'error'; name: string; message: string; flush?: number }
  )
