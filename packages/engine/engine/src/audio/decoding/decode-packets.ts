import { TICKS_PER_SECOND, ticksToMicroseconds } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { AudioChunk } from '../../containers/index.ts'
import type { WorkerAudioDecoder } from './worker-audio-decoder.ts'

/** Holes in a file shorter than this are rounding, longer ones are silence. */
export const SMALLEST_HOLE_TICKS = Math.round(0.02 * TICKS_PER_SECOND)

/** Where the last packet given to a decoder ended. */
export type PacketPlace = { endTicks?: Tick }

/**
 * Decodes packets in order. Decoders only count on from the first packet, so they are flushed before
 * a hole: the next output then carries its packet's own time.
 */
export const decodePackets = async (
  decoder: WorkerAudioDecoder,
  chunks: readonly AudioChunk[],
  biasTicks: Tick,
  place: PacketPlace,
): Promise<void> => {
  for (const { sample, data } of chunks) {
    const hole = sample.timestampTicks - (place.endTicks ?? sample.timestampTicks)
    if (hole > SMALLEST_HOLE_TICKS) await decoder.flush()
    place.endTicks = sample.timestampTicks + sample.durationTicks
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
