/*
 * Creates voices, records how they end or fail, and removes them. A voice counts as current while
 * the runtime's map holds that very object under its item's id, and late callbacks elsewhere rely
 * on this test to do nothing. Failing closes the decoder but leaves the voice in the map; removing
 * takes it out and lets its output fade before it is disposed of.
 */
import type { Tick } from '@kavrix/editor-document'

import { RangeReadError } from '../../bytes/index.ts'
import {
  ingestExternalTrace,
  addTraceClockAnchor,
  reportExternalBreach,
} from '../../trace/index.ts'
import { playedChannelCount } from '../dsp/index.ts'
import { envelopeGainAt } from '../plan/audio-plan.ts'
import type { AudioPlanItem } from '../plan/audio-plan.ts'
import { RAMP_SECONDS } from '../runtime/audio-runtime.ts'
import type { AudioRuntime } from '../runtime/audio-runtime.ts'
import { audioTrace } from '../runtime/audio-trace.ts'
import type { VoiceReply } from '../worklet/messages.ts'
import { WORKLET_LANE } from '../worklet/trace-lane.ts'
import type { AudioVoice } from './audio-voice.ts'
import { createSoundQueue } from './decoded-sound.ts'
import { audioItemSpan } from './item-span.ts'
import { createVoiceDsp } from './voice-dsp.ts'

/**
 * Shared by all runtimes and only counted up, so that a replacement for the same item can be told
 * apart from the voice before it.
 */
let nextVoiceIndex = 0

export const isCurrentVoice = (runtime: AudioRuntime, voice: AudioVoice): boolean =>
  !runtime.disposed && runtime.voices.get(voice.item.id) === voice

export const voiceMemoryBytes = (voice: AudioVoice): number => {
  // Counts sound in the queue, in the DSP and at the player, at 4 bytes for each sample: 48000
  // stereo frames make 384000 bytes. The bytes of the present step are added on top.
  const posted = voice.playerChunks.reduce((sum, { start, end }) => sum + end - start, 0)
  const frames = voice.decoded.heldFrames + voice.dspFrames + posted
  return frames * Math.max(1, voice.item.source.channels) * 4 + voice.stepBytes
}

/**
 * Pairs a frame of the audio clock with the page's time at the same moment, so that trace times
 * from the audio thread can be related to the page's.
 */
export const anchorTraceClock = ({ output }: AudioRuntime): void => {
  const contextFrame = Math.round(output.currentTime * output.sampleRate)
  addTraceClockAnchor({ contextFrame, perfNowMs: output.now() })
}

const receiveTrace = (runtime: AudioRuntime, reply: VoiceReply): void => {
  if (reply.type === 'trace-breach') {
    reportExternalBreach(WORKLET_LANE, reply.name, reply.data)
    return
  }
  anchorTraceClock(runtime)
  ingestExternalTrace(WORKLET_LANE, new Float64Array(reply.buffer), runtime.output.sampleRate)
}

export const traceVoice = (
  runtime: AudioRuntime,
  { voiceIndex }: AudioVoice,
  event: 'created' | 'first_buffer' | 'ended',
): void => {
  audioTrace.VOICE({ playback: runtime.id, voiceIndex, event })
}

export const markEnded = (runtime: AudioRuntime, voice: AudioVoice): void => {
  if (voice.ended) return
  voice.ended = true
  traceVoice(runtime, voice, 'ended')
}

export const createAudioVoice = (
  runtime: AudioRuntime,
  planned: AudioPlanItem,
  ticks: Tick,
): AudioVoice => {
  // The voice gets its own copy, so that setting a field of its item leaves the plan as it is. The
  // copy is shallow: the source is still shared.
  const item = { ...planned }
  const { output } = runtime
  const { source } = item
  const span = audioItemSpan(item, ticks, output.sampleRate)
  const voiceIndex = nextVoiceIndex
  nextVoiceIndex += 1
  anchorTraceClock(runtime)
  const voice: AudioVoice = {
    voiceIndex,
    item,
    span,
    output: output.createVoice({
      voiceIndex,
      channels: playedChannelCount(source.channels),
      onTrace: (reply) => receiveTrace(runtime, reply),
    }),
    dsp: createVoiceDsp(item, span, output.sampleRate),
    packetPlace: {},
    decoded: createSoundQueue(
      { fromTicks: span.startSourceTicks, toTicks: span.sourceMaxTicks },
      Math.max(1, source.channels),
    ),
    nextSampleIndex: span.nextSampleIndex,
    stepBytes: 0,
    pendingDecode: false,
    pendingDsp: false,
    dspFrames: 0,
    playerChunks: [],
    nextScheduleFrame: 0,
    owedSequence: -1,
    ended: false,
    hasFailed: false,
    envelopeRetryAt: 0,
  }
  // The gain starts at the value for this position, so the voice does not begin at a wrong level
  // before an envelope is scheduled.
  voice.output.gain.value = envelopeGainAt(item, ticks)
  traceVoice(runtime, voice, 'created')
  // A span without frames has nothing to decode, and an ended voice is not fed.
  if (span.frameCount <= 0) markEnded(runtime, voice)
  return voice
}

const closeDecoder = (voice: AudioVoice): void => {
  if (voice.decoder && voice.decoder.state !== 'closed') voice.decoder.close()
  // Dropping the reference makes output that is still on its way fail the decoder's check and be
  // closed.
  voice.decoder = undefined
}

export const releaseStep = (voice: AudioVoice): void => {
  voice.pendingDecode = false
  voice.sampleDemand = undefined
  voice.stepBytes = 0
}

/**
 * Does nothing for a voice that was already replaced. The first error is kept, since later ones
 * may only follow from it, and hasFailed stops further feeding.
 */
export const failAudioVoice = (runtime: AudioRuntime, voice: AudioVoice, error: Error): void => {
  if (!isCurrentVoice(runtime, voice)) return
  closeDecoder(voice)
  releaseStep(voice)
  voice.decodeError ??= error
  voice.hasFailed = true
  runtime.requestUpdate()
}

/**
 * Any other kind of error counts as passing, so the read is tried again.
 */
export const isFinalReadError = (error: Error): boolean =>
  error instanceof RangeReadError && !error.retryable

/** A voice that sounds fades out first: cut off in the middle of a wave, it would click. */
const fadeAway = ({ output: { currentTime, baseLatency } }: AudioRuntime, voice: AudioVoice) => {
  const { output } = voice
  output.gain.cancelAndHold(currentTime)
  output.gain.ramp(0, currentTime + baseLatency + RAMP_SECONDS)
  // A range that ends before it starts is empty, so the voice owes no more sound while it fades.
  output.post({ type: 'owe', startFrame: Infinity, endFrame: 0 })
  // One ramp longer than the fade itself: with a latency of 0.01 and a ramp of 0.02 seconds, the
  // fade ends after 30 ms and the output after 50.
  const fadeMs = (baseLatency + 2 * RAMP_SECONDS) * 1000
  setTimeout(() => {
    output.end()
    output.dispose()
  }, fadeMs)
}

export const removeAudioVoice = (runtime: AudioRuntime, voice: AudioVoice): void => {
  // A replaced voice must not take its successor out of the map. Deleting comes first, so that
  // whatever closing the decoder sets off finds the voice no longer current.
  if (runtime.voices.get(voice.item.id) === voice) runtime.voices.delete(voice.item.id)
  markEnded(runtime, voice)
  closeDecoder(voice)
  fadeAway(runtime, voice)
}
