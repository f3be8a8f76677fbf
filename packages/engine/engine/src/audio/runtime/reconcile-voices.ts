/*
 * Keeps the runtime's map of voices in step with the plan around one position. Existing voices are
 * handled first: each is compared with the plan's item of the same id and is removed, given new
 * gain, or left as it is. After that, items near the position that have no voice get one. This
 * order lets an item whose voice was just removed receive a new one in the same pass.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { forgetFailedReads } from '../../bytes/index.ts'
import { diffAudioItem, GAIN_FIELDS } from '../plan/audio-plan.ts'
import type { AudioPlanItem } from '../plan/audio-plan.ts'
import { plannedSoundsOf } from '../plan/planned-sounds.ts'
import type { AudioVoice } from '../voices/audio-voice.ts'
import { scheduleVoiceEnvelope } from '../voices/voice-envelope.ts'
import { createAudioVoice, removeAudioVoice } from '../voices/voice-life-cycle.ts'
import type { AudioRuntime } from './audio-runtime.ts'

/** Voices exist for items that start this soon. */
export const VOICE_HORIZON_TICKS = 2 * TICKS_PER_SECOND
/**
 * An item that ends at 10 s keeps its voice until the position has passed 10.25 s.
 */
const VOICE_RETENTION_TICKS = 0.25 * TICKS_PER_SECOND

const endOf = (item: AudioPlanItem): Tick => item.timelineStartTicks + item.durationTicks

/**
 * Writes the gain fields into the voice's existing item object, so other changes to an item never
 * arrive by this path.
 */
const takeGain = (voice: AudioVoice, item: AudioPlanItem): void => {
  const gain = Object.fromEntries(GAIN_FIELDS.map((field) => [field, item[field]]))
  Object.assign(voice.item, gain)
}

/** A voice that failed is made anew if its item is still to be heard. */
export const forgetFailedSound = (runtime: AudioRuntime): void => {
  forgetFailedReads(runtime.reads)
  for (const voice of runtime.voices.values()) {
    if (voice.hasFailed) removeAudioVoice(runtime, voice)
  }
}

/** One voice for every item of the plan near the position. */
export const reconcileAudioVoices = (runtime: AudioRuntime, ticks: Tick): void => {
  const { byId, during } = plannedSoundsOf(runtime.plan)
  for (const voice of runtime.voices.values()) {
    const item = byId.get(voice.item.id)
    const difference = diffAudioItem(voice.item, item)
    const isOver = endOf(voice.item) + VOICE_RETENTION_TICKS < ticks
    if (difference === 'remove' || difference === 'replace' || isOver) {
      removeAudioVoice(runtime, voice)
      continue
    }
    // A gain difference presupposes that the plan still has the item, hence the assertion.
    if (difference === 'gain') takeGain(voice, item!)
    // A failed envelope waits for its retry time on the output's clock; a gain change schedules at
    // once.
    const isRetryDue = voice.envelopeError && runtime.output.now() >= voice.envelopeRetryAt
    if (difference === 'gain' || isRetryDue) scheduleVoiceEnvelope(runtime, voice, ticks)
  }
  for (const item of during(ticks, ticks + VOICE_HORIZON_TICKS)) {
    // An item that ends exactly at the position has nothing left to hear.
    if (endOf(item) <= ticks || runtime.voices.has(item.id)) continue
    const voice = createAudioVoice(runtime, item, ticks)
    runtime.voices.set(item.id, voice)
    scheduleVoiceEnvelope(runtime, voice, ticks)
  }
}
