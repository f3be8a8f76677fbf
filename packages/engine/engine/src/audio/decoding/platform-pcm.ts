/** Chromium crashes on reading what its decoder of packed 24-bit sound puts out. */
const PACKED_CODEC = 'pcm-s24'

/** The same samples in the upper three of four bytes. */
const widened = (data: AllowSharedBufferSource): Uint8Array => {
  const packed = ArrayBuffer.isView(data)
    ? new Uint8Array(data.buffer, data.byteOffset, data.byteLength)
    : new Uint8Array(data)
  const wide = new Uint8Array(Math.floor(packed.length / 3) * 4)
  for (let from = 0, to = 0; to < wide.length; from += 3, to += 4) {
    wide[to + 1] = packed[from]!
    wide[to + 2] = packed[from + 1]!
    wide[to + 3] = packed[from + 2]!
  }
  return wide
}

export type PlatformAudioFormat = {
  config: AudioDecoderConfig
  packetOf: (data: AllowSharedBufferSource) => AllowSharedBufferSource
}

/** The form in which a track's packets are safe to hand to the platform. */
export const platformFormatOf = (config: AudioDecoderConfig): PlatformAudioFormat =>
  config.codec === PACKED_CODEC
    ? { config: { ...config, codec: 'pcm-s32' }, packetOf: widened }
    : { config, packetOf: (data) => data }
