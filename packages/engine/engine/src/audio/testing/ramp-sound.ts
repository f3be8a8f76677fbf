/*
 * Builds a two-channel source in memory whose packets are computed from a linear formula when they
 * are asked for. A test can compare what it hears with sampleAt, and can hold packets back or
 * release them by changing availablePackets on the returned object.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { AudioSampleSource } from '../../containers/index.ts'

/** Sound whose samples rise steadily, so that every heard sample tells its place in the source. */

export const RAMP_RATE = 48_000
const PACKET_FRAMES = 1024
/**
 * The ramp runs from 0.2 at the first frame to 0.8 at the end, so no sample of it can be taken for
 * silence.
 */
const LOWEST = 0.2
const RISE = 0.6

const ticksOfFrames = (frames: number): Tick => (frames * TICKS_PER_SECOND) / RAMP_RATE

export type RampSound = {
  source: AudioSampleSource
  sampleAt(frame: number): number
  /** Requests for packets that reach further find no bytes yet. */
  availablePackets: number
}

export const createRampSound = (options: {
  id: string
  seconds: number
  /** The channel that carries the ramp; the other one is silent. */
  side: 0 | 1
}): RampSound => {
  const { id, side } = options
  const frames = Math.round(options.seconds * RAMP_RATE)
  // The last packet is always full. One second has 48000 frames but 47 packets with 48128, and the
  // ramp simply rises on past the stated duration.
  const packets = Math.ceil(frames / PACKET_FRAMES)
  const sampleAt = (frame: number): number => LOWEST + (RISE * frame) / frames
  const timeOf = (index: number) => ({
    index,
    timestampTicks: ticksOfFrames(index * PACKET_FRAMES),
    durationTicks: ticksOfFrames(PACKET_FRAMES),
  })
  const dataOf = (index: number): Uint8Array => {
    const samples = new Float32Array(PACKET_FRAMES * 2)
    for (let frame = 0; frame < PACKET_FRAMES; frame += 1) {
      // Samples are interleaved, so the other channel keeps the zeros of the new array.
      samples[frame * 2 + side] = sampleAt(index * PACKET_FRAMES + frame)
    }
    return new Uint8Array(samples.buffer)
  }
  const chunksBetween = (start: number, end: number) =>
    Array.from({ length: end - start }, (_, place) => ({
      sample: timeOf(start + place),
      data: dataOf(start + place),
    }))
  const sound: RampSound = {
    sampleAt,
    availablePackets: packets,
    source: {
      id,
      version: id,
      durationTicks: ticksOfFrames(frames),
      sampleRate: RAMP_RATE,
      channels: 2,
      decoderConfig: { codec: 'pcm-f32', sampleRate: RAMP_RATE, numberOfChannels: 2 },
      // A time on a packet boundary gives the packet that ends there: 2 packet lengths give index
      // 1, while 2.5 give index 2. Zero and earlier times give index 0.
      firstSampleAtTicks: (ticks) =>
        Math.min(packets, Math.max(0, Math.ceil(ticks / ticksOfFrames(PACKET_FRAMES)) - 1)),
      sampleAt: (index) => (index >= 0 && index < packets ? timeOf(index) : undefined),
      // The limit is read at each request. A range that reaches past it gets nothing at all, not
      // even its available part.
      requestSamples: (_, start, end) =>
        end > sound.availablePackets ? {} : { chunks: chunksBetween(start, end) },
      // This path ignores the limit on available packets.
      readSamples: async (start, end) => ({ chunks: chunksBetween(start, end) }),
    },
  }
  return sound
}
