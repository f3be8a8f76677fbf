import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { AudioChunk, AudioSampleSource } from '../../containers/index.ts'

const AAC_LC = 'mp4a.40.2'
const AAC_FRAMES = 1024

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

/** How long a packet sounds. What the file says of it reaches up to the next packet. */
export const lengthOfPacket = (
  { sample, data }: AudioChunk,
  { decoderConfig: { codec }, sampleRate }: AudioSampleSource,
): Tick => {
  if (codec === 'opus') return opusSecondsOf(data) * TICKS_PER_SECOND
  if (codec === AAC_LC) return (AAC_FRAMES * TICKS_PER_SECOND) / sampleRate
  return sample.durationTicks
}
