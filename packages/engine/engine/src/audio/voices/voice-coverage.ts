import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { frameOfTicks, RAMP_SECONDS } from '../runtime/audio-runtime.ts'
import type { AudioRuntime } from '../runtime/audio-runtime.ts'
import { audioTrace } from '../runtime/audio-trace.ts'
import type { AudioVoice } from './audio-voice.ts'
import { BATCH_FRAMES } from './decoded-sound.ts'
import { scheduleVoiceEnvelope } from './voice-envelope.ts'

/** Where a voice's sound lies on the context's clock, and how far it reaches. */

export const firstFrameOf = (runtime: AudioRuntime, { span }: AudioVoice): number =>
  frameOfTicks(runtime, span.startTimelineTicks)

export const endFrameOf = (runtime: AudioRuntime, voice: AudioVoice): number =>
  firstFrameOf(runtime, voice) + voice.span.frameCount

/**
 * Whether the voice is ready to sound for so long from a position on. Until the playback starts, its
 * sound waits with the position, however late it is; from then on, what has passed is gone.
 */
export const voiceCovers = (
  runtime: AudioRuntime,
  voice: AudioVoice,
  ticks: Tick,
  seconds: number,
): boolean => {
  const { sampleRate, currentTime } = runtime.output
  const passed = runtime.state === 'playing' ? Math.ceil(currentTime * sampleRate) : -Infinity
  const from = Math.max(passed, frameOfTicks(runtime, ticks))
  const to = from + Math.max(1, Math.ceil(seconds * sampleRate))
  const start = Math.max(from, firstFrameOf(runtime, voice))
  const end = Math.min(to, endFrameOf(runtime, voice))
  if (end <= start) return true
  const { firstScheduledFrame, nextScheduleFrame } = voice
  return (
    firstScheduledFrame !== undefined && firstScheduledFrame <= start && nextScheduleFrame >= end
  )
}

/** How much must be ready before a voice can start: less would run out while more is decoded. */
const leadSecondsOf = (runtime: AudioRuntime, { item }: AudioVoice): number =>
  RAMP_SECONDS + runtime.output.baseLatency + BATCH_FRAMES / (item.source.sampleRate * item.speed)

export const coversLead = (runtime: AudioRuntime, voice: AudioVoice, ticks: Tick): boolean =>
  voiceCovers(runtime, voice, ticks, leadSecondsOf(runtime, voice))

export const oweVoiceCoverage = (runtime: AudioRuntime, voice: AudioVoice): void => {
  voice.owedSequence = runtime.playSequence
  const startFrame = firstFrameOf(runtime, voice)
  voice.output.post({ type: 'owe', startFrame, endFrame: endFrameOf(runtime, voice) })
}

/** Lets a voice end early, so that nobody waits for the rest of it. */
export const shortenVoice = (
  runtime: AudioRuntime,
  voice: AudioVoice,
  frameCount: number,
): void => {
  voice.span.frameCount = Math.min(voice.span.frameCount, frameCount)
  if (runtime.state === 'playing') oweVoiceCoverage(runtime, voice)
}

/** Moves what is scheduled from a frame on; `full` asks for the voice's whole span. */
export const rebaseAudioVoice = (
  runtime: AudioRuntime,
  voice: AudioVoice,
  move: { fromFrame: number; delta: number; ticks: Tick; full: boolean },
): void => {
  const { fromFrame, delta, ticks, full } = move
  const requiredEndFrame = full ? endFrameOf(runtime, voice) : fromFrame + delta
  voice.output.post({ type: 'rebase', fromFrame, delta, requiredEndFrame })
  voice.playerChunks = voice.playerChunks
    .filter(({ end }) => end > fromFrame)
    .map(({ start, end }) => ({ start: Math.max(start, fromFrame) + delta, end: end + delta }))
  voice.firstScheduledFrame = fromFrame + delta
  voice.nextScheduleFrame += delta
  if (delta !== 0) {
    const { voiceIndex } = voice
    audioTrace.VOICE_MOVED({ playback: runtime.id, voiceIndex, fromFrame, delta })
  }
  scheduleVoiceEnvelope(runtime, voice, ticks)
}

/** When a packet of the voice plays, on the timeline. */
export const timelineTicksOfPacket = ({ item }: AudioVoice, packet: number): Tick | undefined => {
  const sample = item.source.sampleAt(packet)
  if (!sample) return undefined
  const elapsed = (sample.timestampTicks - item.sourceStartTicks) / item.speed
  return item.timelineStartTicks + elapsed
}

export const secondsUntil = (from: Tick, to: Tick): number =>
  Math.max(0, (to - from) / TICKS_PER_SECOND)
