import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { RangeRuntime } from '../../bytes/index.ts'
import type { AudioTransport } from '../output/audio-transport.ts'
import type { AudioPlan } from '../plan/audio-plan.ts'
import type { AudioVoice } from '../voices/audio-voice.ts'

export type AudioDemand = {
  plan: AudioPlan
  /** Held: sound is made ready at the position, but is not heard. */
  mode: 'playing' | 'paused' | 'held'
  /** A new generation means a seek. */
  position: { ticks: Tick; generation: number }
}

export type AudioRuntimeState = 'paused' | 'buffering' | 'playing' | 'held' | 'ended'

/** Ties the timeline to the context's frames. */
export type Anchor = { ticks: Tick; frame: number }

/** Sound that still fades out after a pause. */
export type Tail = { anchor: Anchor; endFrame: number; endTicks: Tick }

/** The sound of one playback. */
export type AudioRuntime = {
  /** Of the playback, for traces. */
  readonly id: string
  readonly output: AudioTransport
  state: AudioRuntimeState
  /** Counts seeks and stops, so that what belongs to an earlier one is recognised. */
  generation: number
  anchor: Anchor
  /** The anchor holds for the current generation. */
  initialized: boolean
  pausedAtMediaTicks: Tick
  voices: Map<string, AudioVoice>
  playSequence: number
  wakeFrame: number
  /** Where a voice ran out in the current play sequence. */
  starved?: { frame: number; voiceIndex: number }
  tail?: Tail
  reads: RangeRuntime
  /** Outputs of decoders so far. */
  decodedChunks: number
  isOverBudget: boolean
  worklet: {
    ready: boolean
    pending: boolean
    attempts: number
    retryAt: number
    error?: Error
  }
  contextTask?: Promise<void>
  desiredContextState: 'running' | 'suspended'
  contextError?: Error
  contextRetryAt: number
  plan: AudioPlan
  demand?: AudioDemand
  /** Everything that completes on its own asks for an update; several in one turn give one. */
  requestUpdate: () => void
  disposed: boolean
  /** Undo what the runtime has registered. */
  cleanups: (() => void)[]
}

/** Fades of the whole output, and the margin for what has to be scheduled before it sounds. */
export const RAMP_SECONDS = 0.01

export const rampFramesOf = ({ output }: AudioRuntime): number =>
  Math.round(RAMP_SECONDS * output.sampleRate)

const framesAt = ({ output }: AudioRuntime, ticks: Tick): number =>
  Math.round((ticks * output.sampleRate) / TICKS_PER_SECOND)

export const frameOfTicks = (runtime: AudioRuntime, ticks: Tick, anchor = runtime.anchor): number =>
  anchor.frame + framesAt(runtime, ticks) - framesAt(runtime, anchor.ticks)

export const ticksOfFrame = (runtime: AudioRuntime, frame: number): Tick => {
  const { anchor, output } = runtime
  const frames = frame - anchor.frame + framesAt(runtime, anchor.ticks)
  return (frames * TICKS_PER_SECOND) / output.sampleRate
}

/** The first frame that can still be scheduled. */
export const frameNow = ({ output }: AudioRuntime): number =>
  Math.ceil((output.currentTime + output.baseLatency) * output.sampleRate)

/** The context time that is heard at a time of the page's clock, as far as the platform tells. */
export const outputTimeAt = (
  { output }: AudioRuntime,
  performanceTime: number,
): number | undefined => {
  if (output.state !== 'running') return undefined
  const { contextTime, performanceTime: stampedAt } = output.outputTimestamp()
  if (contextTime <= 0 || stampedAt <= 0) return undefined
  return Math.min(
    contextTime + (performanceTime - stampedAt) / 1000,
    output.currentTime + (performanceTime - output.now()) / 1000,
  )
}

/** Seconds from the context's clock to the ear. */
export const outputLatencyAt = (runtime: AudioRuntime, performanceTime: number): number => {
  const { output } = runtime
  const heard = outputTimeAt(runtime, performanceTime)
  const ahead = output.currentTime + (performanceTime - output.now()) / 1000
  const measured = heard === undefined ? output.baseLatency : ahead - heard
  return Math.min(output.outputTimestamp().latency, measured)
}

const ticksSinceAnchor = ({ anchor, output }: AudioRuntime, contextTime: number): Tick =>
  (contextTime - anchor.frame / output.sampleRate) * TICKS_PER_SECOND

/** The timeline position that is heard; none while nothing is. */
export const audibleTicksAt = (
  runtime: AudioRuntime,
  performanceTime: number,
): Tick | undefined => {
  const { state, pausedAtMediaTicks, anchor, initialized, plan } = runtime
  if (state === 'ended') return pausedAtMediaTicks
  if (state !== 'playing' && !(state === 'held' && initialized)) return undefined
  const heard = outputTimeAt(runtime, performanceTime)
  if (heard === undefined) return undefined
  const limit = state === 'held' ? pausedAtMediaTicks : plan.durationTicks
  return Math.min(anchor.ticks + ticksSinceAnchor(runtime, heard), limit)
}

/** The position that is being scheduled, a little before it is heard. */
export const audioRuntimePosition = (runtime: AudioRuntime): Tick => {
  const { state, pausedAtMediaTicks, anchor, output, plan, starved } = runtime
  if (state !== 'playing') return pausedAtMediaTicks
  const elapsed = Math.max(0, ticksSinceAnchor(runtime, output.currentTime))
  const limit = starved ? ticksOfFrame(runtime, starved.frame) : Infinity
  return Math.min(anchor.ticks + elapsed, limit, plan.durationTicks)
}
