/*
 * Decodes ranges of a video with a bare VideoDecoder, as a floor to compare other decoding with.
 * The whole file is fetched into memory on opening, so no reading falls into a decode call. Calls
 * must not overlap, because they share one decoder, one output counter and one wake-up callback.
 */
import type { VideoAsset } from '../../packages/engine/engine/src/index.ts'
import { samplesForFrames, videoDecoderConfig } from '../../packages/engine/engine/src/index.ts'

/** The least that decoding can cost: a platform decoder fed from memory. */

const LONGEST_QUEUE = 16

/**
 * WebCodecs takes timestamps in whole microseconds: 7,056 ticks become 10.
 */
const microseconds = (ticks: number): number => Math.round(ticks / 705.6)

export type PlainDecoder = {
  /** Decodes all frames from the keyframe before the first up to the last. */
  decode(first: number, last: number): Promise<number>
  close(): void
}

export const openPlainDecoder = async (asset: VideoAsset, url: string): Promise<PlainDecoder> => {
  const file = await (await fetch(url)).arrayBuffer()
  let outputs = 0
  let awake: (() => void) | undefined
  const decoder = new VideoDecoder({
    output: (frame) => {
      // Frames are closed at once, since a platform decoder can stall while its output is held.
      frame.close()
      outputs += 1
    },
    error: (error) => {
      throw error
    },
  })
  decoder.addEventListener('dequeue', () => awake?.())
  return {
    async decode(first, last) {
      outputs = 0
      decoder.configure(videoDecoderConfig(asset, 'latency'))
      for (const { offset, size, ticks, isKeyframe } of samplesForFrames(asset, first, last)) {
        // The queue is checked again after each wake-up, because one dequeue event need not bring
        // it down to the limit.
        while (decoder.decodeQueueSize > LONGEST_QUEUE) {
          await new Promise<void>((resolve) => (awake = resolve))
        }
        decoder.decode(
          new EncodedVideoChunk({
            type: isKeyframe ? 'key' : 'delta',
            timestamp: microseconds(ticks),
            data: new Uint8Array(file, offset, size),
          }),
        )
      }
      await decoder.flush()
      return outputs
    },
    close: () => decoder.close(),
  }
}
