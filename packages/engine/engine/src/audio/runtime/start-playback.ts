/*
 * Fades the master output in at the anchored frame and, while playback runs, tells the audio
 * thread when to report back and what it may let go. Starting raises playSequence; keepPlaying
 * compares it with the owedSequence of voices that have nothing scheduled, to find those not yet
 * owed in this playback. The anchor must be set before the start, since both the ramp and the play
 * message are derived from it.
 */
import { countUpTo } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { plannedSoundsOf } from '../plan/planned-sounds.ts'
import { oweVoiceCoverage } from '../voices/voice-coverage.ts'
import {
  frameOfTicks,
  outputLatencyAt,
  outputTimeAt,
  RAMP_SECONDS,
  rampFramesOf,
} from './audio-runtime.ts'
import type { AudioRuntime } from './audio-runtime.ts'
import { VOICE_HORIZON_TICKS } from './reconcile-voices.ts'

export const startPlayback = (runtime: AudioRuntime): void => {
  const { output, anchor } = runtime
  const startTime = anchor.frame / output.sampleRate
  // The ramp reaches full gain at the start frame. If that is less than a ramp away, the hold
  // begins now instead of in the past.
  output.master.cancelAndHold(Math.max(output.currentTime, startTime - RAMP_SECONDS))
  output.master.ramp(1, startTime)
  runtime.playSequence += 1
  runtime.starved = undefined
  const sequence = runtime.playSequence
  output.post({ type: 'play', frame: anchor.frame, sequence, rampFrames: rampFramesOf(runtime) })
}

/** Asks to be woken when the next voice is due, and when the end has been heard. */
const postWake = (runtime: AudioRuntime, ticks: Tick): void => {
  const { output, plan } = runtime
  const { starts } = plannedSoundsOf(plan)
  // Without a later start, Infinity leaves the end frame to win the minimum below. With the
  // position at 3 s and starts at 4 s and 9 s, the next one is 9 s and its wake is due at 7 s.
  const nextStart = starts[countUpTo(starts, ticks + VOICE_HORIZON_TICKS)] ?? Infinity
  const latencyFrames = Math.ceil(outputLatencyAt(runtime, output.now()) * output.sampleRate)
  const endFrame = frameOfTicks(runtime, plan.durationTicks) + latencyFrames
  const frame = Math.min(endFrame, frameOfTicks(runtime, nextStart - VOICE_HORIZON_TICKS))
  // Updates repeat often, so an unchanged wake is not posted again.
  if (frame === runtime.wakeFrame) return
  runtime.wakeFrame = frame
  output.post({ type: 'wake', frame })
}

const releaseHeard = (runtime: AudioRuntime): void => {
  const heard = outputTimeAt(runtime, runtime.output.now())
  if (heard === undefined) return
  const beforeFrame = Math.floor(heard * runtime.output.sampleRate)
  for (const voice of runtime.voices.values()) {
    // If 48000 frames have been heard, a chunk that ends at 48000 is dropped and one that ends at
    // 48001 is kept whole.
    const kept = voice.playerChunks.filter(({ end }) => end > beforeFrame)
    if (kept.length === voice.playerChunks.length) continue
    voice.playerChunks = kept
    voice.output.post({ type: 'release', beforeFrame })
  }
}

/** What a playback that runs asks of the audio thread, again at every update. */
export const keepPlaying = (runtime: AudioRuntime, ticks: Tick): void => {
  for (const voice of runtime.voices.values()) {
    const isOwed = voice.owedSequence === runtime.playSequence
    if (voice.firstScheduledFrame === undefined && !isOwed) oweVoiceCoverage(runtime, voice)
  }
  postWake(runtime, ticks)
  releaseHeard(runtime)
}
