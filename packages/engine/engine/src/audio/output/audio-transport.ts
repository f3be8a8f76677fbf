/*
 * Wraps one audio context in a graph where each voice player runs through its own gain node into a
 * master gain and on to the destination. Messages to the players travel through the port of a
 * single transport node, which `preparePlayers` makes; posting before that throws. Replies come
 * back on two ways: from the transport node to the watchers, and from each player to its voice's
 * `onTrace`. While a capture runs, a tap sits between master and destination.
 */
import { MASTER_TAP_NAME, TRANSPORT_NAME, VOICE_PLAYER_NAME } from '../worklet/messages.ts'
import type {
  MasterTapReply,
  TransportMessage,
  TransportReply,
  VoiceMessage,
  VoiceReply,
} from '../worklet/messages.ts'
import { workletModuleUrl } from '../worklet/worklet-module-url.ts'
import { createGainSchedule } from './gain-schedule.ts'
import type { GainSchedule } from './gain-schedule.ts'
import { assembleCapture } from './master-capture.ts'
import type { AudioCapture, CaptureBatch } from './master-capture.ts'

export type OutputTimestamp = {
  /** 0 until the platform knows. */
  contextTime: number
  performanceTime: number
  /** Seconds from the context to the ear. */
  latency: number
}

/**
 * `post` and `end` go through the shared transport node, so they need `preparePlayers` to have
 * finished. `dispose` only takes the nodes out of the graph and posts no `end`.
 */
export type VoiceOutput = {
  post(message: VoiceMessage): void
  end(): void
  gain: GainSchedule
  dispose(): void
}

/** One audio context with all that the runtime needs of it. */
export type AudioTransport = {
  readonly sampleRate: number
  readonly currentTime: number
  readonly state: AudioContextState
  /** Seconds; 0 when the context reports none. */
  readonly baseLatency: number
  readonly playersAvailable: boolean
  /** Milliseconds on the page's clock. */
  now(): number
  outputTimestamp(): OutputTimestamp
  preparePlayers(): Promise<void>
  resume(): Promise<void>
  suspend(): Promise<void>
  close(): Promise<void>
  readonly master: GainSchedule
  createVoice(options: {
    voiceIndex: number
    channels: number
    onTrace: (reply: VoiceReply) => void
  }): VoiceOutput
  /** Keeps the output from falling silent altogether, after which devices need time to wake. */
  keepAlive(): void
  /**
   * Voice messages are excluded because `createVoice` adds their index and hands over their sample
   * buffers.
   */
  post(message: Exclude<TransportMessage, { type: 'voice' }>): void
  watchTransport(listener: (reply: TransportReply) => void): () => void
  readonly hidden: boolean
  watchHidden(listener: () => void): () => void
  startCapture(): void
  stopCapture(): Promise<AudioCapture>
}

/** More fail to make a node; a file that claims them fails with its decoder. */
const MOST_CHANNELS = 32

/** Far below what can be heard, yet not silence. */
const KEEP_ALIVE_LEVEL = 1e-7

const createKeepAlive = (context: AudioContext, output: AudioNode): AudioBufferSourceNode => {
  // As many frames as the sample rate make one second. The value is constant, so the loop has no
  // audible seam.
  const buffer = context.createBuffer(1, context.sampleRate, context.sampleRate)
  buffer.getChannelData(0).fill(KEEP_ALIVE_LEVEL)
  const source = new AudioBufferSourceNode(context, { buffer, loop: true })
  source.connect(output)
  source.start()
  return source
}

const disconnect = (...nodes: AudioNode[]): void => {
  for (const node of nodes) {
    try {
      node.disconnect()
    } catch {
      // A closed context has taken its nodes apart already.
    }
  }
}

/**
 * Holds at most one capture at a time. The `capture` variable is both the guard against a second
 * start and the state that `stop` finishes.
 */
const createCapturing = (context: AudioContext, master: GainNode) => {
  let capture: { tap: AudioWorkletNode; batches: CaptureBatch[]; done: Promise<void> } | undefined

  const start = (): void => {
    if (capture) throw new Error('A master audio capture is already active')
    const tap = new AudioWorkletNode(context, MASTER_TAP_NAME, {
      numberOfInputs: 1,
      outputChannelCount: [2],
    })
    const batches: CaptureBatch[] = []
    const done = new Promise<void>((resolve) => {
      // Any reply other than a batch counts as the tap's last word. A port delivers in order, so
      // the batches sent before it are in the list by then.
      tap.port.onmessage = ({ data }: MessageEvent<MasterTapReply>) => {
        if (data.type === 'capture-batch') batches.push(data)
        else resolve()
      }
    })
    // The direct way to the destination has to go first, or the sound would reach it twice, once
    // past the tap.
    master.disconnect()
    master.connect(tap).connect(context.destination)
    capture = { tap, batches, done }
  }

  const stop = async (): Promise<AudioCapture> => {
    if (!capture) throw new Error('No master audio capture is active')
    const { tap, batches, done } = capture
    // A suspended context does not render, and the wait below depends on an answer from the tap.
    // The context is left running afterwards.
    if (context.state === 'suspended') await context.resume()
    tap.port.postMessage('stop')
    await done
    // Cleared only after the tap has answered, so a `start` during that wait still throws.
    capture = undefined
    disconnect(master, tap)
    master.connect(context.destination)
    // Comes after the direct connection is restored, because it throws when no batch arrived and
    // playback must go on even then.
    return assembleCapture(batches, context.sampleRate)
  }

  return { start, stop }
}

/**
 * A context that is passed in keeps its own rate and `sampleRate` is ignored. Without either, the
 * platform chooses the rate.
 */
export const createAudioTransport = ({
  sampleRate,
  context = new AudioContext(sampleRate ? { sampleRate } : {}),
}: { sampleRate?: number; context?: AudioContext } = {}): AudioTransport => {
  const masterNode = new GainNode(context, { gain: 1 })
  masterNode.connect(context.destination)
  const clock = (): number => context.currentTime
  const capturing = createCapturing(context, masterNode)
  const watchers = new Set<(reply: TransportReply) => void>()
  let transport: AudioWorkletNode | undefined
  let keepAlive: AudioBufferSourceNode | undefined

  const send = (message: TransportMessage, transfer: ArrayBuffer[] = []): void => {
    if (!transport) {
      throw new Error('The audio transport is posted to before its players are prepared')
    }
    // Transferred buffers are detached on this side, so the sender can no longer read the samples
    // of a chunk it has posted.
    transport.port.postMessage(message, transfer)
  }

  const preparePlayers = async (): Promise<void> => {
    await context.audioWorklet.addModule(workletModuleUrl())
    // Checked after the wait, with no further wait before the assignment. Overlapping calls
    // therefore still make one node.
    if (transport) return
    transport = new AudioWorkletNode(context, TRANSPORT_NAME, {
      numberOfInputs: 0,
      outputChannelCount: [1],
    })
    transport.port.onmessage = ({ data }: MessageEvent<TransportReply>) => {
      for (const watcher of watchers) watcher(data)
    }
    transport.connect(masterNode)
  }

  // `voiceIndex` is given both to the processor and to each message, which is how the shared port
  // can address one player. The channel count is clamped to 1 to 32: a source with 0 gets 1, one
  // with 64 gets 32.
  const createVoice: AudioTransport['createVoice'] = ({ voiceIndex, channels, onTrace }) => {
    const gainNode = new GainNode(context)
    gainNode.connect(masterNode)
    const player = new AudioWorkletNode(context, VOICE_PLAYER_NAME, {
      numberOfInputs: 0,
      outputChannelCount: [Math.min(MOST_CHANNELS, Math.max(1, channels))],
      processorOptions: { voiceIndex },
    })
    player.port.onmessage = ({ data }: MessageEvent<VoiceReply>) => onTrace(data)
    player.connect(gainNode)
    const post = (message: VoiceMessage): void => {
      const transfer = message.type === 'chunk' ? message.channels : []
      send({ type: 'voice', voiceIndex, message }, transfer)
    }
    return {
      post,
      end: () => post({ type: 'end' }),
      gain: createGainSchedule(gainNode.gain, clock),
      dispose: () => disconnect(player, gainNode),
    }
  }

  return {
    sampleRate: context.sampleRate,
    // A getter, as are `state` and `baseLatency`, because the context's value changes; a plain
    // property would freeze it at creation.
    get currentTime() {
      return context.currentTime
    },
    get state() {
      return context.state
    },
    get baseLatency() {
      return context.baseLatency || 0
    },
    playersAvailable: typeof context.audioWorklet?.addModule === 'function',
    now: () => performance.now(),
    outputTimestamp() {
      // A context without `getOutputTimestamp` yields zeros for both times, which readers have to
      // take as unknown. Latency adds what is reported, so 0.02 and 0.005 give 0.025 seconds.
      const { contextTime = 0, performanceTime = 0 } = context.getOutputTimestamp?.() ?? {}
      const latency = (context.outputLatency || 0) + (context.baseLatency || 0)
      return { contextTime, performanceTime, latency }
    },
    preparePlayers,
    resume: () => context.resume(),
    suspend: () => context.suspend(),
    // Closing a closed context would reject, so a repeated close resolves at once instead.
    close: () => (context.state === 'closed' ? Promise.resolve() : context.close()),
    master: createGainSchedule(masterNode.gain, clock),
    createVoice,
    keepAlive() {
      // Further calls find the source already running and add no second one.
      keepAlive ??= createKeepAlive(context, masterNode)
    },
    post: (message) => send(message),
    watchTransport(listener) {
      watchers.add(listener)
      return () => {
        watchers.delete(listener)
      }
    },
    get hidden() {
      return document.visibilityState === 'hidden'
    },
    watchHidden(listener) {
      document.addEventListener('visibilitychange', listener)
      return () => document.removeEventListener('visibilitychange', listener)
    },
    startCapture: capturing.start,
    stopCapture: capturing.stop,
  }
}
