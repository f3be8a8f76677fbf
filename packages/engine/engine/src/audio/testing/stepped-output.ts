import { createAudioTransport } from '../output/audio-transport.ts'
import type { AudioTransport } from '../output/audio-transport.ts'
import { createRoundTrip } from './round-trip.ts'

/**
 * An audio output whose time stands still until a test renders on. However busy the machine is, what
 * sounds at a frame then depends only on what was sent before it.
 */

const BLOCK_FRAMES = 128

/** Such as devices have. */
const BASE_LATENCY = 0.01

export type SteppedOutput = {
  output: AudioTransport
  /** Lets the audio thread render the next frames, in whole blocks; a suspended output renders none. */
  render(frames: number): Promise<void>
  readonly frame: number
  readonly framesLeft: number
  /** Both sides of all that has been rendered. */
  finish(): Promise<Float32Array[]>
}

export const createSteppedOutput = async (
  seconds: number,
  sampleRate: number,
): Promise<SteppedOutput> => {
  const length = seconds * sampleRate
  const context = new OfflineAudioContext(2, length, sampleRate)
  const transport = createAudioTransport({ context: context as unknown as AudioContext })
  await transport.preparePlayers()
  const roundTrip = await createRoundTrip(context)
  let state: AudioContextState = 'running'
  const frameNow = (): number => Math.round(context.currentTime * sampleRate)
  const atStart = context.suspend(0)
  const rendered = context.startRendering()
  await atStart

  const enter = (next: AudioContextState) => async () => {
    state = next
  }
  const output: AudioTransport = {
    ...transport,
    get currentTime() {
      return context.currentTime
    },
    get state() {
      return state
    },
    baseLatency: BASE_LATENCY,
    hidden: false,
    outputTimestamp: () => ({
      contextTime: context.currentTime,
      performanceTime: performance.now(),
      latency: BASE_LATENCY,
    }),
    resume: enter('running'),
    suspend: enter('suspended'),
    close: enter('closed'),
  }
  return {
    output,
    async render(frames) {
      await roundTrip()
      if (state !== 'running') return
      const blocks = Math.max(1, Math.ceil(frames / BLOCK_FRAMES))
      const reached = context.suspend((frameNow() + blocks * BLOCK_FRAMES) / sampleRate)
      await context.resume()
      await reached
      await roundTrip()
    },
    get frame() {
      return frameNow()
    },
    get framesLeft() {
      return length - frameNow()
    },
    async finish() {
      const end = frameNow()
      await context.resume()
      const buffer = await rendered
      return [0, 1].map((side) => buffer.getChannelData(side).subarray(0, end))
    },
  }
}
