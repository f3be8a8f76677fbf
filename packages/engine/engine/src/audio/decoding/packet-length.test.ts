import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { packetLengthsOf } from './packet-length.ts'

const AAC_AT_24_KHZ = Uint8Array.of(0x13, 0x10)
/** The lengths of two headers, the second of 260 bytes, and a first one that names long blocks. */
const vorbisWith = (blockSizes: number) =>
  Uint8Array.of(2, 30, 255, 5, ...new Uint8Array(28), blockSizes, 1)

test.each([
  ['opus', undefined, [0xf8], 20],
  ['opus', undefined, [0xe3, 0x03], 7.5],
  ['opus', undefined, [0x19], 120],
  ['opus', undefined, [0x68], 20],
  // It may decode to 48 kHz, and say so everywhere else.
  ['mp4a.40.2', AAC_AT_24_KHZ, [0], 42.667],
  ['vorbis', undefined, [0], 35],
  ['vorbis', vorbisWith(0xb8), [0], 21.333],
  ['vorbis', vorbisWith(0xc8), [0], 35],
])('a packet of %s %o %o sounds for %f ms', (codec, description, bytes, milliseconds) => {
  const decoderConfig = { codec, description, sampleRate: 48_000, numberOfChannels: 2 }
  const sample = { index: 0, timestampTicks: 0, durationTicks: 0.035 * TICKS_PER_SECOND }
  const ticks = packetLengthsOf({ decoderConfig })({ sample, data: Uint8Array.from(bytes) })
  expect((ticks * 1000) / TICKS_PER_SECOND).toBeCloseTo(milliseconds, 2)
})
