import { TICKS_PER_SECOND, ticksToMicroseconds } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { AudioChunk, AudioSampleSource } from '../../containers/index.ts'
import { packetLengthsOf } from './packet-length.ts'
import type { WorkerAudioDecoder } from './worker-audio-decoder.ts'

/** Sound that runs ahead of its file by less than this is rounding; more of it is a hole. */
export const SMALLEST_HOLE_TICKS = Math.round(0.01 * TICKS_PER_SECOND)

/** Where the sound ends that a decoder has been given: all packets, one right after the other. */
export type PacketPlace = { endTicks?: Tick }

/**
 * Decodes packets in order. Decoders only count on from the first packet, so they are flushed before
 * a hole: the next output then carries its packet's own time.
 */
export const decodePackets = async (
  decoder: WorkerAudioDecoder,
  source: AudioSampleSource,
  chunks: readonly AudioChunk[],
  biasTicks: Tick,
  place: PacketPlace,
): Promise<void> => {
  const lengthOf = packetLengthsOf(source)
  for (const chunk of chunks) {
    const { sample, data } = chunk
    let startTicks = place.endTicks ?? sample.timestampTicks
    if (sample.timestampTicks - startTicks > SMALLEST_HOLE_TICKS) {
      await decoder.flush()
      startTicks = sample.timestampTicks
    }
    place.endTicks = startTicks + lengthOf(chunk)
    const timestamp = ticksToMicroseconds(sample.timestampTicks + biasTicks)
    const duration = ticksToMicroseconds(sample.durationTicks)
    decoder.decode(new EncodedAudioChunk({ type: 'key', timestamp, duration, data }))
  }
}

/** Waits while more than `most` packets have not been decoded. */
export const whenQueueHolds = async (decoder: WorkerAudioDecoder, most: number): Promise<void> => {
  while (decoder.state === 'configured' && decoder.decodeQueueSize > most) {
    await new Promise<void>((resolve) => {
      decoder.addEventListener('dequeue', () => resolve(), { once: true })
      // A decoder that closes meanwhile says nothing more.
      setTimeout(resolve, 50)
    })
  }
}

export const whenQueueEmpty = async (decoder: WorkerAudioDecoder): Promise<void> => {
  await whenQueueHolds(decoder, 0)
  await new Promise((resolve) => setTimeout(resolve, 0))
}
