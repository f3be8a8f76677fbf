/*
 * Gives the page objects that act like `AudioDecoder` while one shared worker does the decoding.
 * Each sends its requests under its own id and gets the replies through its entry in `clients`.
 * State is kept on the page and changes at once, whereas the queue size falls only when a progress
 * reply arrives. Closing, a reported error and the loss of the worker all pass through `end`,
 * which settles the waiting flushes.
 */
import type { DecodedAudio, DecoderReply, DecoderRequest } from './messages.ts'

/** What an `AudioDecoder` offers, served by the page's decoder worker. */
export type WorkerAudioDecoder = Pick<
  AudioDecoder,
  'state' | 'decodeQueueSize' | 'configure' | 'decode' | 'flush' | 'close'
> &
  Pick<EventTarget, 'addEventListener' | 'removeEventListener'>

type Pending = { resolve: () => void; reject: (reason: DOMException) => void }

const clients = new Map<number, (reply: DecoderReply) => void>()
let worker: Worker | undefined
let isLoading = false
let lastId = 0

/** Every decoder in the worker is lost with it; the next one starts another. */
const endWorker = (message: string): void => {
  worker?.terminate()
  // Reset before the clients are told: ending one posts a close, which must not reach the
  // terminated worker and already starts a new one.
  worker = undefined
  isLoading = false
  for (const [id, receive] of clients)
    receive({ id, type: 'error', name: 'EncodingError', message })
}

export const getAudioDecoderWorker = (): Worker => {
  if (worker) return worker
  worker = new Worker(new URL('./audio-decoder.worker.ts', import.meta.url), {
    type: 'module',
    name: 'audio-decoder',
  })
  isLoading = true
  worker.addEventListener('message', ({ data }: MessageEvent<DecoderReply>) => {
    isLoading = false
    // Late replies to a closed decoder find no entry and are dropped.
    clients.get(data.id)?.(data)
  })
  worker.addEventListener('error', (event) => {
    // Keeps the page from reporting the error as uncaught as well.
    event.preventDefault()
    endWorker(event.message || 'Audio decoder worker failed')
  })
  return worker
}

/** The worker's code is on its way; nothing is decoded before it is there. */
export const isDecoderWorkerLoading = (): boolean => isLoading

/**
 * Takes the buffer over without a copy; whoever receives the result has to close it.
 */
const toAudioData = ({ timestamp, frames, channels, sampleRate, data }: DecodedAudio): AudioData =>
  new AudioData({
    format: 'f32-planar',
    sampleRate,
    numberOfFrames: frames,
    numberOfChannels: channels,
    timestamp,
    data,
    transfer: [data],
  })

export const createWorkerAudioDecoder = ({
  output,
  error,
}: AudioDecoderInit): WorkerAudioDecoder => {
  const id = (lastId += 1)
  const events = new EventTarget()
  const flushes = new Map<number, Pending>()
  let state: CodecState = 'unconfigured'
  let submitted = 0
  let consumed = 0
  let lastFlush = 0

  const post = (request: DecoderRequest, transfer: ArrayBuffer[] = []): void => {
    getAudioDecoderWorker().postMessage(request, transfer)
  }
  const refuse = (): DOMException =>
    new DOMException(`Audio decoder is ${state}`, 'InvalidStateError')

  // Takes effect once. The close is posted even after an error from the worker, so that its entry
  // there goes too.
  const end = (reason: DOMException): void => {
    if (state === 'closed') return
    state = 'closed'
    clients.delete(id)
    for (const { reject } of flushes.values()) reject(reason)
    flushes.clear()
    post({ id, type: 'close' })
  }

  const receive = (reply: DecoderReply): void => {
    if (reply.type === 'error') {
      const failure = new DOMException(reply.message, reply.name)
      // Ends first, so that the callback already sees a closed decoder. An error of a single flush
      // ends the whole decoder as well.
      end(failure)
      error(failure)
    } else if (reply.type === 'flushed') {
      flushes.get(reply.flush)?.resolve()
      flushes.delete(reply.flush)
    } else if (reply.type === 'progress') {
      // Asked for each output, because the callback may close the decoder midway; the rest is then
      // dropped.
      for (const decoded of reply.outputs) if (state !== 'closed') output(toAudioData(decoded))
      // A report can bring sound without any further chunk having left the queue; that is no
      // dequeue.
      if (reply.consumed <= consumed) return
      consumed = reply.consumed
      events.dispatchEvent(new Event('dequeue'))
    }
  }
  clients.set(id, receive)

  return {
    get state() {
      return state
    },
    get decodeQueueSize() {
      return submitted - consumed
    },
    configure(config) {
      if (state === 'closed') throw refuse()
      state = 'configured'
      post({ id, type: 'configure', config })
    },
    decode(chunk) {
      if (state !== 'configured') throw refuse()
      // A chunk's bytes can only be copied out; this copy is then transferred.
      const data = new ArrayBuffer(chunk.byteLength)
      chunk.copyTo(data)
      // Counted before the worker hears of it, so the queue size includes chunks still on their
      // way.
      submitted += 1
      const { timestamp, duration } = chunk
      // A chunk without a duration says null, which a new chunk would read as 0.
      post({ id, type: 'decode', chunk: { timestamp, duration: duration ?? undefined, data } }, [
        data,
      ])
    },
    flush() {
      if (state !== 'configured') return Promise.reject(refuse())
      const flush = (lastFlush += 1)
      return new Promise((resolve, reject) => {
        flushes.set(flush, { resolve, reject })
        post({ id, type: 'flush', flush })
      })
    },
    close: () => end(new DOMException('Audio decoder closed', 'AbortError')),
    addEventListener: events.addEventListener.bind(events),
    removeEventListener: events.removeEventListener.bind(events),
  }
}
