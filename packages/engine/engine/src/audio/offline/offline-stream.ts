/*
 * Decodes the packets of an offline stream in steps. Each step picks a range of packets, reads it
 * from the source and gives it to the stream's decoder, whose callbacks put sound into the
 * stream's decoded list or record its error. The steps of one stream must run one after another,
 * because each starts at the index that the last one left. The caller sees progress in the stream
 * itself, and a step's outcome only tells of failure or cancellation.
 */
import { MediumError } from '../../decoder-reports/index.ts'
import { settleWithSignal } from '../../tasks/index.ts'
import { decodePackets, whenQueueHolds } from '../decoding/decode-packets.ts'
import { createWorkerAudioDecoder } from '../decoding/worker-audio-decoder.ts'
import type { WorkerAudioDecoder } from '../decoding/worker-audio-decoder.ts'
import { takeDecodedSound } from '../voices/decoded-sound.ts'
import type { OfflineStream } from './plan-offline-audio.ts'

/**
 * Both the most packets read in one step and the room awaited in the decoder's queue after it.
 */
const PACKETS_PER_STEP = 64

/**
 * An empty object means that the step succeeded.
 */
export type StepOutcome = { error?: Error; cancelled?: true }

const createOfflineDecoder = (stream: OfflineStream): WorkerAudioDecoder => {
  const { source, decodeBiasTicks } = stream
  const fail = (error: Error): void => {
    // The first error is kept, since later ones may only follow from it. A decoder that the stream
    // has let go can no longer mark it as failed.
    if (stream.decoder === decoder) stream.error ??= error
  }
  const decoder = createWorkerAudioDecoder({
    output: (audio) => {
      // Output may still arrive after closeStream. Nobody will take it then, so it is closed here
      // to free its memory.
      if (stream.decoder !== decoder) {
        audio.close()
        return
      }
      try {
        stream.decoded.push(takeDecodedSound(audio, source, decodeBiasTicks))
      } catch (error) {
        fail(error as Error)
      }
    },
    error: fail,
  })
  decoder.configure(source.decoderConfig)
  return decoder
}

export const closeStream = (stream: OfflineStream): void => {
  const { decoder } = stream
  stream.decoded = []
  // Cleared before the decoder is closed, so that callbacks from then on no longer match the
  // stream.
  stream.decoder = undefined
  if (decoder && decoder.state !== 'closed') decoder.close()
}

const decodingFailure = ({ source }: OfflineStream, cause: unknown): StepOutcome => ({
  error: new MediumError(`Could not decode audio source ${source.id}`, source.id, cause),
})

/**
 * The end is exclusive: from index 100, a full step gives 164 and covers packets 100 to 163. It
 * stops sooner at the end of the source or at the first packet that starts at or after endTicks.
 */
const packetsUntilEnd = ({ source, nextSampleIndex, endTicks }: OfflineStream): number => {
  let end = nextSampleIndex
  while (end < nextSampleIndex + PACKETS_PER_STEP) {
    const sample = source.sampleAt(end)
    if (!sample || sample.timestampTicks >= endTicks) break
    end += 1
  }
  return end
}

const readPackets = async (stream: OfflineStream, end: number, signal?: AbortSignal) => {
  const { source, nextSampleIndex } = stream
  const read = await settleWithSignal(source.readSamples(nextSampleIndex, end, { signal }), signal)
  // Cancellation is checked first, so an aborted read is not reported as a failure.
  if (read.aborted || read.value?.cancelled) return { cancelled: true } as const
  if (read.error) {
    return { error: new MediumError('Audio sample provider failed', source.id, read.error) }
  }
  const { chunks, error } = read.value!
  if (error) {
    const message = `Could not read encoded audio of ${source.id}`
    return { error: new MediumError(message, source.id, error) }
  }
  if (chunks) return { chunks }
  throw new Error('Audio sample provider returned neither chunks, an error, nor cancellation')
}

/**
 * Gives the next packets of a stream to its decoder and waits until that has room for as many more:
 * it decodes them while the sound before them is processed.
 */
export const decodeStep = async (
  stream: OfflineStream,
  signal?: AbortSignal,
): Promise<StepOutcome> => {
  const end = packetsUntilEnd(stream)
  const read = await readPackets(stream, end, signal)
  if (!read.chunks) return read
  const { source, endTicks, decodeBiasTicks, packetPlace } = stream
  // Moved on once the read has succeeded, before decoding. A cancelled or failed read leaves the
  // index where it was.
  stream.nextSampleIndex = end
  const next = source.sampleAt(end)
  const isLast = !next || next.timestampTicks >= endTicks
  const decode = async (): Promise<void> => {
    const decoder = (stream.decoder ??= createOfflineDecoder(stream))
    await decodePackets(decoder, source, read.chunks, decodeBiasTicks, packetPlace)
    // The last step waits for all remaining output, as no later packet will push it out.
    if (isLast) await decoder.flush()
    else await whenQueueHolds(decoder, PACKETS_PER_STEP)
  }
  const settled = await settleWithSignal(decode(), signal)
  if (settled.aborted) return { cancelled: true }
  // The error from the callback comes first, because the rejected wait may be just its
  // consequence.
  const failure = stream.error ?? settled.error
  if (failure) return decodingFailure(stream, failure)
  stream.ended = isLast
  return {}
}
