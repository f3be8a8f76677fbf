/*
 * Each request names a decoder by id: a configure makes one, and the others look it up in `hosted`
 * and are dropped when it is gone. Decoded sound gathers in that entry and returns in progress
 * replies, its buffers transferred rather than copied. A flush sends what has gathered before its
 * own reply, so the page holds all sound by the time it hears of the flush. Errors go back under
 * the id of the request or decoder they came from.
 */
import type { DecodedAudio, DecoderReply, DecoderRequest, EncodedAudio } from './messages.ts'
import { type PlatformAudioFormat, platformFormatOf } from './platform-pcm.ts'

/** Hosts the page's audio decoders, so that decoding never waits for the page or holds it up. */

type Hosted = {
  decoder: AudioDecoder
  format: PlatformAudioFormat
  outputs: DecodedAudio[]
  /** Chunks received, decoded or not. */
  sent: number
  isReportDue: boolean
}

const worker = globalThis as unknown as DedicatedWorkerGlobalScope
const hosted = new Map<number, Hosted>()

const post = (reply: DecoderReply, transfer: ArrayBuffer[] = []): void => {
  worker.postMessage(reply, transfer)
}

const postError = (id: number, error: unknown, flush?: number): void => {
  const isError = error instanceof Error || error instanceof DOMException
  const name = isError ? error.name : 'Error'
  const message = isError ? error.message : String(error)
  post({ id, type: 'error', name, message, ...(flush !== undefined && { flush }) })
}

const toDecodedAudio = (audio: AudioData): DecodedAudio => {
  const { timestamp, numberOfFrames: frames, numberOfChannels: channels, sampleRate } = audio
  const samples = new Float32Array(frames * channels)
  for (let channel = 0; channel < channels; channel += 1) {
    // With 1024 frames in stereo, channel 1 fills samples 1024 to 2047.
    const plane = samples.subarray(channel * frames, (channel + 1) * frames)
    audio.copyTo(plane, { planeIndex: channel, format: 'f32-planar' })
  }
  audio.close()
  return { timestamp, frames, channels, sampleRate, data: samples.buffer }
}

const report = (id: number, state: Hosted): void => {
  // The timer may fire after its decoder was closed or replaced, or after a flush has already
  // reported.
  if (hosted.get(id) !== state || !state.isReportDue) return
  const { outputs, sent, decoder } = state
  // With 8 chunks sent and 3 still queued, 5 are consumed.
  const consumed = sent - decoder.decodeQueueSize
  const transfer = outputs.map(({ data }) => data)
  post({ id, type: 'progress', outputs, consumed }, transfer)
  state.outputs = []
  state.isReportDue = false
}

/** One report for all that happens in a turn of the worker. */
const reportSoon = (id: number, state: Hosted): void => {
  if (state.isReportDue) return
  state.isReportDue = true
  setTimeout(() => report(id, state), 0)
}

const close = (id: number, { decoder }: Hosted): void => {
  hosted.delete(id)
  // A decoder that failed has closed itself, and closing it again would throw.
  if (decoder.state !== 'closed') decoder.close()
}

const configure = (id: number, config: AudioDecoderConfig): void => {
  const earlier = hosted.get(id)
  if (earlier) close(id, earlier)
  const decoder = new AudioDecoder({
    // Runs only after `configure` below, when `state` has its value.
    output: (audio) => {
      state.outputs.push(toDecodedAudio(audio))
      reportSoon(id, state)
    },
    error: (error) => postError(id, error),
  })
  const format = platformFormatOf(config)
  const state: Hosted = { decoder, format, outputs: [], sent: 0, isReportDue: false }
  decoder.addEventListener('dequeue', () => reportSoon(id, state))
  // Entered before `configure`, which may throw: the page answers the error with a close, which
  // then finds the entry.
  hosted.set(id, state)
  decoder.configure(format.config)
}

const decode = (state: Hosted, { timestamp, duration, data }: EncodedAudio): void => {
  state.sent += 1
  const packet = state.format.packetOf(data)
  // The messages carry no chunk type, so each goes in as a key chunk.
  state.decoder.decode(new EncodedAudioChunk({ type: 'key', timestamp, duration, data: packet }))
}

const flush = async (id: number, state: Hosted, number: number): Promise<void> => {
  try {
    await state.decoder.flush()
    if (hosted.get(id) !== state) return
    // Forced, because `report` sends nothing without it; a timer still pending then finds it false
    // again.
    state.isReportDue = true
    report(id, state)
    post({ id, type: 'flushed', flush: number })
  } catch (error) {
    postError(id, error, number)
  }
}

const handle = (request: DecoderRequest): void => {
  const { id } = request
  if (request.type === 'configure') {
    configure(id, request.config)
    return
  }
  const state = hosted.get(id)
  if (!state) return
  if (request.type === 'decode') decode(state, request.chunk)
  if (request.type === 'flush') void flush(id, state, request.flush)
  if (request.type === 'close') close(id, state)
}

worker.addEventListener('message', ({ data }: MessageEvent<DecoderRequest>) => {
  try {
    handle(data)
  } catch (error) {
    postError(data.id, error)
  }
})

// The page counts its ids from 1, so no decoder receives this; it only ends the loading state.
post({ id: 0, type: 'started' })
