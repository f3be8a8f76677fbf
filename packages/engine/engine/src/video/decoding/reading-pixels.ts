import type { DecodedOutput, DecoderEvents, VideoDecoderHandle } from './decoder-handle.ts'

/**
 * A software renderer takes a frame's bytes ten times faster than the frame itself, but reading
 * them is asynchronous and copying is not. So wanted frames are read on their way out of the
 * decoder, and whatever follows them (frames, an error, the end of a flush) waits its turn.
 */
export const readingPixels = (
  open: (events: DecoderEvents) => VideoDecoderHandle,
  events: DecoderEvents,
): VideoDecoderHandle => {
  const waiting: DecodedOutput[] = []
  let handedOver = Promise.resolve()
  let isClosed = false

  const handOver = async (): Promise<void> => {
    while (waiting.length > 0) {
      const output = waiting[0]!
      if (events.isWanted(output.timestamp)) await output.readPixels?.()
      if (isClosed) return
      waiting.shift()
      events.output(output)
    }
    events.dequeue()
  }

  const decoder = open({
    ...events,
    output(output) {
      if (waiting.push(output) === 1) handedOver = handOver()
    },
    error: (failure) => void handedOver.then(() => events.error(failure)),
  })

  return {
    decoders: decoder.decoders,
    submit: (sample, bytes) => decoder.submit(sample, bytes),
    flush: () => decoder.flush().finally(() => handedOver),
    close() {
      isClosed = true
      decoder.close()
      for (const output of waiting.splice(0)) output.close()
    },
    // Counting what waits here keeps the decoder from running ahead, or being taken for stalled.
    get decodeQueueSize() {
      return decoder.decodeQueueSize + waiting.length
    },
    get state() {
      return decoder.state
    },
  }
}
