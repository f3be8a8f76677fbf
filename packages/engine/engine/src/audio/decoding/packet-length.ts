import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { readAacDescription } from '../../containers/index.ts'
import type { AudioChunk, AudioSampleSource } from '../../containers/index.ts'
import { bytesOfSource } from '../../h264/index.ts'

const AAC = /^mp4a\.40\.(2|5|29)$/
const AAC_FRAMES = 1024
const VORBIS_BLOCK_SIZES_AT = 28

/** Milliseconds of one Opus frame; the first five bits of a packet choose the list and its entry. */
const SPEECH_MS = [10, 20, 40, 60]
const MIXED_MS = [10, 20]
const MUSIC_MS = [2.5, 5, 10, 20]

const opusFrameMsOf = (kind: number): number => {
  if (kind < 12) return SPEECH_MS[kind % 4]!
  return kind < 16 ? MIXED_MS[kind % 2]! : MUSIC_MS[kind % 4]!
}

const opusSecondsOf = ([first = 0, second = 0]: Uint8Array): number => {
  const frames = [1, 2, 2, second & 63][first & 3]!
  return (frames * opusFrameMsOf(first >> 3)) / 1000
}

/**
 * No Vorbis packet sounds for longer than half of the stream's longer blocks. The first of its three
 * headers names their size; before it stand the lengths of two.
 */
const longestVorbisFramesOf = (description: Uint8Array): number => {
  let at = 1
  for (let header = 0; header < 2; header += 1) {
    while (description[at] === 255) at += 1
    at += 1
  }
  return 2 ** ((description[at + VORBIS_BLOCK_SIZES_AT] ?? 255) >> 4) / 2
}

/** How long packets sound. What the file says of one reaches up to the next. */
export const packetLengthsOf = ({
  decoderConfig,
}: Pick<AudioSampleSource, 'decoderConfig'>): ((chunk: AudioChunk) => Tick) => {
  const { codec, description } = decoderConfig
  if (codec === 'opus') return ({ data }) => opusSecondsOf(data) * TICKS_PER_SECOND
  if (codec === 'vorbis' && description) {
    const frames = longestVorbisFramesOf(bytesOfSource(description))
    const longest = (frames * TICKS_PER_SECOND) / decoderConfig.sampleRate
    // Rounded times make a packet a little longer, a missing one makes it half as long again or more.
    return ({ sample: { durationTicks } }) =>
      durationTicks > longest * 1.4 ? longest : durationTicks
  }
  const { sampleRate } =
    AAC.test(codec) && description ? readAacDescription(bytesOfSource(description)) : {}
  if (!sampleRate) return ({ sample }) => sample.durationTicks
  return () => (AAC_FRAMES * TICKS_PER_SECOND) / sampleRate
}
