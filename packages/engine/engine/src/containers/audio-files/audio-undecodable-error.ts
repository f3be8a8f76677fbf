/**
 * Tells callers by `reason` why a sound cannot be decoded, and carries the codec, where one is
 * given, both as a field and in the message.
 */
export type UndecodableReason =
  | 'no-audio-decoder'
  | 'unsupported-codec'
  | 'no-audio-track'
  | 'packets-not-contiguous'
  | 'no-packets'

export class AudioUndecodableError extends Error {
  override readonly name = 'AudioUndecodableError'
  readonly reason: UndecodableReason
  readonly codec?: string

  constructor(id: string, reason: UndecodableReason, codec?: string) {
    super(`Audio file ${id} cannot be decoded here: ${reason}${codec ? ` (${codec})` : ''}`)
    this.reason = reason
    if (codec) this.codec = codec
  }
}
