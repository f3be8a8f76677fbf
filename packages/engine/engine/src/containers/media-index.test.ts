/*
 * Checks the lookups of a media index on a small one built by hand, with six video samples in two
 * groups and three audio packets. The same tables serve the tests for frames, decoder timestamps,
 * byte ranges and packet times, so a changed number here shifts several expectations. Its source
 * rejects every read, which shows that the lookups work from the tables alone. The last test feeds
 * malformed tables to the functions that build and read them.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import {
  audioSampleAt,
  firstAudioSampleAt,
  frameOfDecoderTimestamp,
  frameTicks,
  sampleReadRange,
  samplesForFrames,
} from './media-index.ts'
import type { VideoMediaIndex } from './media-index.ts'
import {
  audioSampleTable,
  packAudioSamples,
  packVideoSamples,
  readAudioSample,
  readVideoSample,
  videoFrameIndex,
  videoSampleTable,
} from './sample-tables.ts'

const SECOND = TICKS_PER_SECOND

/** Two groups of pictures, decoded as I P B: presentation order 0 2 1, 3 5 4. */
const PRESENTATION = [0, 2, 1, 3, 5, 4]
/**
 * Offsets start at 2 ** 33, so they do not fit in 32 bits. The ready rank is the lowest rank still
 * to be decoded after a sample, or 6 when none is left: 1 after the first two samples, 3 after the
 * third.
 */
const samples = PRESENTATION.map((rank, number) => ({
  offset: 2 ** 33 + number * 100,
  size: 100,
  cts: rank * 10,
  duration: 10,
  isKeyframe: number % 3 === 0,
  rank,
  readyRank: Math.min(...PRESENTATION.slice(number + 1), 6),
}))
/**
 * The reverse of the list above, as one 32-bit sample number for each rank: rank 1 leads to sample
 * 2.
 */
const frameNumbers = new DataView(new ArrayBuffer(24))
PRESENTATION.forEach((rank, number) => frameNumbers.setUint32(rank * 4, number, true))

/**
 * Twelve bytes for each sample, a 64-bit offset and then a 32-bit size. Sample 1 alone gets an
 * alpha picture, 7 bytes at 50.
 */
const alpha = new DataView(new ArrayBuffer(6 * 12))
alpha.setBigUint64(12, 50n, true)
alpha.setUint32(20, 7, true)

/**
 * The edit leaves out the first of the six frames, and the offset of minus one second puts the
 * next one at time zero.
 */
const index: VideoMediaIndex = {
  container: 'webm',
  source: { id: 'clip', read: () => Promise.reject(new Error('not read here')) },
  durationTicks: 5 * SECOND,
  mediaStartTicks: 0,
  mediaEndTicks: 5 * SECOND,
  video: {
    codec: 'vp8',
    width: 16,
    height: 16,
    timescale: 10,
    decoderConfig: { codec: 'vp8' },
    samples: videoSampleTable(packVideoSamples(samples), 10),
    frames: videoFrameIndex(frameNumbers, 1, 5),
    offsetTicks: -SECOND,
    reorderDepth: 1,
    decoderHold: 1,
    planes: { kind: 'alpha', samples: { view: alpha, length: 6 } },
  },
  audio: {
    codec: 'opus',
    sampleRate: 48_000,
    channels: 2,
    timescale: 1000,
    decoderConfig: { codec: 'opus', sampleRate: 48_000, numberOfChannels: 2 },
    offsetTicks: SECOND,
    samples: packAudioSamples(
      [0, 1000, 2000].map((cts) => ({
        cts,
        duration: 1000,
        segments: [
          { offset: cts, size: 3 },
          { offset: cts + 500, size: 4 },
        ],
      })),
      1000,
    ),
  },
}

test('frames count from the edit and carry the keyframe they are decoded from', () => {
  expect([0, 1, 4].map((frame) => frameTicks(index, frame))).toEqual([0, SECOND, 4 * SECOND])
  // Frames 1 and 2 have ranks 2 and 3, which are samples 1 and 3. Decoding starts at keyframe 0,
  // so sample 2 comes along although neither frame is in it.
  const decoded = samplesForFrames(index, 1, 2)
  expect(decoded.map(({ offset }) => offset - 2 ** 33)).toEqual([0, 100, 200, 300])
  expect(decoded.map(({ isKeyframe }) => isKeyframe)).toEqual([true, false, false, true])
  expect(() => samplesForFrames(index, 0, 5)).toThrow('Video frames [0, 5] are not within [0, 5)')
})

test('a decoder timestamp finds its frame, whatever the decode order', () => {
  // Decoder timestamps lack the track's offset, and the results count the frame before the edit
  // too, hence six matches.
  const found = [0, 1, 2, 3, 4, 5].map((second) => frameOfDecoderTimestamp(index, second * 1e6))
  expect(found).toEqual([0, 1, 2, 3, 4, 5])
  expect(() => frameOfDecoderTimestamp(index, 7)).toThrow('timestamp 7us matches no video sample')
})

test('one range covers a sample and its alpha picture', () => {
  const rangeOf = (number: number) =>
    sampleReadRange(index, readVideoSample(index.video.samples, number))
  expect(rangeOf(0)).toEqual({ offset: 2 ** 33, length: 100 })
  // The range runs from the alpha picture at 50 to the sample's end at 2 ** 33 + 200, with
  // everything in between.
  expect(rangeOf(1)).toEqual({ offset: 50, length: 2 ** 33 + 150 })
})

test('audio packets are found by the time they end', () => {
  // With the offset of one second the packets end at 2, 3 and 4 seconds. An end exactly at the
  // time still counts, one tick more moves to the next packet, and 9 seconds gives the packet
  // count.
  const packets = [0, 2 * SECOND, 2 * SECOND + 1, 9 * SECOND]
  expect(packets.map((ticks) => firstAudioSampleAt(index, ticks))).toEqual([0, 0, 1, 3])
  expect(audioSampleAt(index, 2)?.timestampTicks).toBe(3 * SECOND)
  expect([audioSampleAt(index, -1), audioSampleAt(index, 3)]).toEqual([undefined, undefined])
  expect(readAudioSample(index.audio!.samples, 1)).toMatchObject({
    size: 7,
    segments: [
      { offset: 1000, size: 3 },
      { offset: 1500, size: 4 },
    ],
  })
})

test('tables that are not whole are refused', () => {
  const bytes = (length: number) => new DataView(new ArrayBuffer(length))
  expect(() => videoSampleTable(bytes(39), 1)).toThrow('39 is not a multiple of 40')
  expect(() => videoFrameIndex(bytes(8), 0, 0)).toThrow('8 bytes, frames [0, 0)')
  expect(() => audioSampleTable(bytes(20), bytes(13), 1)).toThrow('20 and 13 bytes')
  expect(() => packAudioSamples([{ segments: [], cts: 0, duration: 1 }], 1)).toThrow('no bytes')
  expect(() => packVideoSamples([undefined])).toThrow('Missing video sample at index 0')
  const huge = bytes(40)
  // 2 ** 60 lies beyond Number.MAX_SAFE_INTEGER, where neighbouring offsets can no longer be told
  // apart as numbers.
  huge.setBigUint64(0, 2n ** 60n, true)
  expect(() => readVideoSample(videoSampleTable(huge, 1), 0)).toThrow('video sample offset 11529')
})
