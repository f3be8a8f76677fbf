export type AudioCodec = 'aac' | 'opus'

export const AUDIO_FORMAT = { sampleRate: 48_000, numberOfChannels: 2, bitrate: 128_000 }

const CODEC_STRINGS: Record<AudioCodec, string> = { aac: 'mp4a.40.2', opus: 'opus' }

export type AudioEncoders = {
  platformEncodes(codec: AudioCodec): Promise<boolean>
  /** Makes the multiplexer's audio source able to encode AAC by itself. */
  loadAacLibrary(): Promise<void>
}

const AUDIO_ENCODERS: AudioEncoders = {
  async platformEncodes(codec) {
    if (typeof AudioEncoder === 'undefined') {
      throw new Error('WebCodecs AudioEncoder is not available')
    }
    const config = { ...AUDIO_FORMAT, codec: CODEC_STRINGS[codec] }
    return (await AudioEncoder.isConfigSupported(config)).supported === true
  },
  async loadAacLibrary() {
    const { registerAacEncoder } = await import('@mediabunny/aac-encoder')
    registerAacEncoder()
  },
}

/** AAC wherever it can be had: phones and social platforms do not all take Opus in an MP4. */
export async function chooseAudioEncoder(encoders = AUDIO_ENCODERS): Promise<AudioCodec> {
  if (await encoders.platformEncodes('aac')) return 'aac'
  try {
    await encoders.loadAacLibrary()
    return 'aac'
  } catch (cause) {
    if (await encoders.platformEncodes('opus')) return 'opus'
    throw new Error('WebCodecs AudioEncoder does not support AAC or Opus export', { cause })
  }
}
