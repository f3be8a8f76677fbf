/*
 * Puts an item's fades on the gain of its voice. Each call drops the earlier schedule, ramps
 * briefly to the gain that the new position needs, and then sets points along the parts that fade,
 * leaving flat parts without any. If scheduling throws, the gain gets one fixed value, and the
 * error and a retry time are stored on the voice.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { GainSchedule } from '../output/gain-schedule.ts'
import { envelopeGainAt, hasFade } from '../plan/audio-plan.ts'
import type { AudioPlanItem } from '../plan/audio-plan.ts'
import { frameOfTicks, RAMP_SECONDS, ticksOfFrame } from '../runtime/audio-runtime.ts'
import type { AudioRuntime } from '../runtime/audio-runtime.ts'
import type { AudioVoice } from './audio-voice.ts'

/** Fades are straight lines between points this many frames apart. */
const ENVELOPE_STEP_FRAMES = 128
const ENVELOPE_RETRY_MS = 250

class AudioEnvelopeScheduleError extends Error {
  override readonly name = 'AudioEnvelopeScheduleError'
}

type Segment = { from: Tick; to: Tick }

/** The parts of an item in which its gain changes. */
const fadingSegments = (item: AudioPlanItem, from: Tick, to: Tick): Segment[] => {
  if (!hasFade(item)) return []
  const { envelopeStartTicks: start, envelopeDurationTicks: length } = item
  const ticksOf = (seconds: number): Tick => Math.min(length, seconds * TICKS_PER_SECOND)
  const fadeInEnd = start + ticksOf(item.fadeInSeconds)
  const fadeOutStart = start + length - ticksOf(item.fadeOutSeconds)
  const edges = [start, fadeInEnd, fadeOutStart, start + length]
  // With an envelope of 10 seconds from 0, fades of 2 and 3 seconds and a start at 1, the points
  // are 1, 2, 7 and 10. The segments 1 to 2 and 7 to 10 remain, as 2 to 7 is flat. Sorting matters
  // when long fades overlap and the fade-out starts before the fade-in ends.
  const points = [from, ...edges.filter((edge) => edge > from && edge < to), to].toSorted(
    (a, b) => a - b,
  )
  return points.slice(1).flatMap((end, index) => {
    const segment = { from: points[index]!, to: end }
    const isFlat = segment.from >= fadeInEnd && segment.to <= fadeOutStart
    const isOutside = segment.to <= start || segment.from >= start + length
    return segment.to <= segment.from || isFlat || isOutside ? [] : [segment]
  })
}

const scheduleGainEnvelope = (
  runtime: AudioRuntime,
  gain: GainSchedule,
  voice: AudioVoice,
  ticks: Tick,
): void => {
  const { currentTime, baseLatency, sampleRate } = runtime.output
  const { item } = voice
  const from = ticks + RAMP_SECONDS * TICKS_PER_SECOND
  const to = item.timelineStartTicks + item.durationTicks
  let scheduledUntil = currentTime + baseLatency + RAMP_SECONDS
  // Holding the present value first lets the ramp start from what is heard now, without a jump.
  gain.cancelAndHold(currentTime)
  gain.ramp(envelopeGainAt(item, from), scheduledUntil)
  for (const segment of fadingSegments(item, from, to)) {
    const last = frameOfTicks(runtime, segment.to)
    let frame = frameOfTicks(runtime, segment.from)
    while (frame <= last) {
      const time = frame / sampleRate
      // Points inside the first ramp are left out, and so is an edge that two segments share, so
      // the times of the ramps strictly increase.
      if (time > scheduledUntil) {
        gain.ramp(envelopeGainAt(item, ticksOfFrame(runtime, frame)), time)
        scheduledUntil = time
      }
      // The step is capped at the last frame, so without this exit the loop would stay there
      // forever. From 1000 to 1300 it visits 1000, 1128, 1256 and 1300.
      if (frame === last) break
      frame = Math.min(last, frame + ENVELOPE_STEP_FRAMES)
    }
  }
}

/** A gain that cannot be scheduled keeps its present value and is tried again. */
export const scheduleVoiceEnvelope = (
  runtime: AudioRuntime,
  voice: AudioVoice,
  ticks: Tick,
): void => {
  const { gain } = voice.output
  try {
    scheduleGainEnvelope(runtime, gain, voice, ticks)
    voice.envelopeError = undefined
  } catch (error) {
    // A failure can leave half of the points scheduled, so they are removed before the fixed value
    // is set.
    gain.cancel(runtime.output.currentTime)
    gain.value = envelopeGainAt(voice.item, ticks)
    const reason = error instanceof Error ? error.message : String(error)
    voice.envelopeError = new AudioEnvelopeScheduleError(
      `Audio gain envelope for ${voice.item.id} could not be scheduled: ${reason}`,
      { cause: error },
    )
    voice.envelopeRetryAt = runtime.output.now() + ENVELOPE_RETRY_MS
    setTimeout(runtime.requestUpdate, ENVELOPE_RETRY_MS)
  }
}
