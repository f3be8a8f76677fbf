/*
 * Keeps prepared voices usable when the link between timeline ticks and output frames changes.
 * `anchorRuntime` sets a new position and keeps, shifts or removes each voice; `catchUpAnchor`
 * only pushes the present position later when its frame can no longer be met.
 */
import type { Tick } from '@kavrix/editor-document'

import { plannedSoundsOf } from '../plan/planned-sounds.ts'
import type { AudioVoice } from '../voices/audio-voice.ts'
import { audioItemSpan } from '../voices/item-span.ts'
import { rebaseAudioVoice } from '../voices/voice-coverage.ts'
import { scheduleVoiceEnvelope } from '../voices/voice-envelope.ts'
import { removeAudioVoice } from '../voices/voice-life-cycle.ts'
import { frameOfTicks } from './audio-runtime.ts'
import type { AudioRuntime } from './audio-runtime.ts'
import { earliestStartFrame } from './stop-playback.ts'

const isScheduledAt = ({ playerChunks }: AudioVoice, frame: number): boolean =>
  playerChunks.some(({ start, end }) => start <= frame && frame < end)

/** Ties a position to the next free frame; what was made ready before and still fits moves along. */
export const anchorRuntime = (runtime: AudioRuntime, ticks: Tick): void => {
  // The old anchor is needed below, as the voices' chunks are still placed along it.
  const earlier = runtime.anchor
  runtime.anchor = { ticks, frame: earliestStartFrame(runtime) }
  runtime.initialized = true
  // How far a tick moves between the anchors: if tick 0 was at frame 1000 and is now at 1480,
  // delta is 480.
  const delta = frameOfTicks(runtime, 0) - frameOfTicks(runtime, 0, earlier)
  const { byId } = plannedSoundsOf(runtime.plan)
  for (const voice of runtime.voices.values()) {
    const item = byId.get(voice.item.id)
    if (!item || voice.hasFailed) {
      removeAudioVoice(runtime, voice)
      continue
    }
    const span = audioItemSpan(voice.item, ticks, runtime.output.sampleRate)
    const fromFrame = frameOfTicks(runtime, span.startTimelineTicks, earlier)
    // Nothing of this voice is scheduled yet, so new fades suffice, provided its sound still
    // starts at the same source position.
    if (voice.firstScheduledFrame === undefined) {
      const isSameStart = span.startSourceTicks === voice.span.startSourceTicks
      if (isSameStart) scheduleVoiceEnvelope(runtime, voice, ticks)
      else removeAudioVoice(runtime, voice)
    } else if (isScheduledAt(voice, fromFrame)) {
      rebaseAudioVoice(runtime, voice, { fromFrame, delta, ticks, full: false })
    } else {
      removeAudioVoice(runtime, voice)
    }
  }
}

/** Moves the anchor on to the present while nothing plays yet; the voices follow. */
export const catchUpAnchor = (runtime: AudioRuntime, ticks: Tick, isAboutToPlay: boolean): void => {
  const positionFrame = frameOfTicks(runtime, ticks)
  // With the position at frame 5000 and the earliest start at 5300, the anchor moves 300 frames.
  // If the earliest start is 4800, the frame stays.
  const late = Math.max(0, earliestStartFrame(runtime) - positionFrame)
  runtime.anchor = { ticks, frame: positionFrame + late }
  if (late === 0 && !isAboutToPlay) return
  for (const voice of runtime.voices.values()) {
    const { firstScheduledFrame } = voice
    if (firstScheduledFrame === undefined) {
      // Its sound will follow the new anchor; its fades were laid out along the old one.
      scheduleVoiceEnvelope(runtime, voice, ticks)
      continue
    }
    // A voice that starts later than the position has nothing to move before its first scheduled
    // frame.
    const fromFrame = Math.max(positionFrame, firstScheduledFrame)
    rebaseAudioVoice(runtime, voice, { fromFrame, delta: late, ticks, full: isAboutToPlay })
  }
}
