import { clamp } from '../time/index.ts'

type DecodedAudio = Pick<
  AudioBuffer,
  'length' | 'sampleRate' | 'numberOfChannels' | 'getChannelData'
>

export function mixToMono(
  audio: DecodedAudio,
  { skipSeconds = 0, maxSeconds = Infinity } = {},
): Float32Array<ArrayBuffer> {
  const start = clamp(Math.round(skipSeconds * audio.sampleRate), 0, audio.length)
  const length = clamp(Math.round(maxSeconds * audio.sampleRate), 0, audio.length - start)
  const mono = new Float32Array(length)
  for (let channel = 0; channel < audio.numberOfChannels; channel++) {
    const samples = audio.getChannelData(channel)
    for (let index = 0; index < length; index++) {
      mono[index]! += (samples[start + index] ?? 0) / audio.numberOfChannels
    }
  }
  return mono
}
