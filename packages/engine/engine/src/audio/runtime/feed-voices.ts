/*
 * Decides at each update which voices may decode more, within a budget of bytes for decoded sound.
 * Voices that failed or have nothing left are ended on the way; the others become candidates,
 * ordered by where their next packet lies on the timeline. A candidate without a demand gets a
 * batch of packets, whose cost is weighed together with what is held and what other sounds need in
 * the same stretch. The demand stays on the voice, so later updates pass it on without pricing it
 * again, and the prefetch reads it too.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { getDeviceBudgets } from '../../device/index.ts'
import type { AudioPlanItem } from '../plan/audio-plan.ts'
import { plannedSoundsOf } from '../plan/planned-sounds.ts'
import type { AudioVoice } from '../voices/audio-voice.ts'
import { BATCH_FRAMES } from '../voices/decoded-sound.ts'
import { feedVoiceDecoder, hasPacketsLeft } from '../voices/feed-voice.ts'
import { sourceEndOf } from '../voices/item-span.ts'
import { processVoiceAudio } from '../voices/process-voice.ts'
import { coversLead, shortenVoice, timelineTicksOfPacket } from '../voices/voice-coverage.ts'
import { endVoiceDsp } from '../voices/voice-dsp.ts'
import { markEnded, voiceMemoryBytes } from '../voices/voice-life-cycle.ts'
import type { AudioRuntime } from './audio-runtime.ts'
import { audioTrace } from './audio-trace.ts'

/** Shares the memory for decoded sound between the items, the earliest first. */

type Stretch = { start: Tick; end: Tick }
type Candidate = Stretch & { bytesPerSecond: number; voice: AudioVoice }

/**
 * Four bytes for each float sample, at the higher of the output's rate and the source's rate times
 * speed. Stereo of 44100 Hz at speed 2 on a 48000 Hz output takes 2 * 4 * 88200 = 705600 bytes. A
 * source that claims no channels counts as one.
 */
const bytesPerSecondOf = ({ output }: AudioRuntime, { source, speed }: AudioPlanItem): number =>
  Math.max(1, source.channels) * 4 * Math.max(output.sampleRate, source.sampleRate * speed)

/**
 * Source ticks shrink by the speed: a sound at tick 100 with 60 ticks of source at speed 2 ends at
 * tick 130.
 */
const soundEndOf = (item: AudioPlanItem): Tick =>
  item.timelineStartTicks + (sourceEndOf(item) - item.sourceStartTicks) / item.speed

/** Plays what a failed voice still has, then lets the others go on without it. */
const finishFailedVoice = (runtime: AudioRuntime, voice: AudioVoice): void => {
  shortenVoice(runtime, voice, endVoiceDsp(voice.dsp, voice.decoded.frames))
  markEnded(runtime, voice)
  processVoiceAudio(runtime, voice, true)
}

const candidatesOf = (runtime: AudioRuntime): Candidate[] => {
  const candidates: Candidate[] = []
  for (const voice of runtime.voices.values()) {
    const end = soundEndOf(voice.item)
    const bytesPerSecond = bytesPerSecondOf(runtime, voice.item)
    if (voice.hasFailed && !voice.ended) finishFailedVoice(runtime, voice)
    if (voice.ended) continue
    processVoiceAudio(runtime, voice, false)
    // An open demand counts as well, so that a voice is not ended while packets it asked for are
    // still to come.
    const hasMore = hasPacketsLeft(voice) || voice.sampleDemand !== undefined
    if (hasMore) {
      const next = voice.sampleDemand?.start ?? voice.nextSampleIndex
      // A voice whose next packet has no place on the timeline is sorted by the end of its sound.
      const start = timelineTicksOfPacket(voice, next) ?? end
      candidates.push({ start, end, bytesPerSecond, voice })
    } else if (!voice.pendingDecode && !voice.pendingDsp) {
      // Ended only when neither decoding nor processing is pending, since both may still bring
      // sound.
      markEnded(runtime, voice)
      processVoiceAudio(runtime, voice, true)
    }
  }
  return candidates.toSorted((a, b) => a.start - b.start)
}

/** The packets that make a batch together with what is decoded already. */
const nextPacketsOf = ({ item, span, decoded, nextSampleIndex }: AudioVoice) => {
  const { source } = item
  let frames = decoded.frames
  let end = nextSampleIndex
  let sample = source.sampleAt(end)
  // If a batch were 4096 frames and 3000 were decoded, packets of 1024 frames would go to 4024 and
  // then 5048, so two are taken.
  while (sample && sample.timestampTicks < span.sourceMaxTicks && frames < BATCH_FRAMES) {
    frames += (sample.durationTicks * source.sampleRate) / TICKS_PER_SECOND
    end += 1
    sample = source.sampleAt(end)
  }
  // At least one packet, also when the decoded frames fill a batch already, so that a demand is
  // not empty.
  return { start: nextSampleIndex, end: Math.max(end, nextSampleIndex + 1) }
}

const overlapSeconds = (a: Stretch, b: Stretch): number =>
  Math.max(0, Math.min(a.end, b.end) - Math.max(a.start, b.start)) / TICKS_PER_SECOND

/** What the other sounds of a stretch will take, those without a voice yet included. */
const bytesBeside = (
  runtime: AudioRuntime,
  candidate: Candidate,
  candidates: readonly Candidate[],
  step: Stretch,
): number => {
  let bytes = 0
  for (const other of candidates) {
    if (other !== candidate) bytes += other.bytesPerSecond * overlapSeconds(step, other)
  }
  for (const item of plannedSoundsOf(runtime.plan).during(step.start, step.end)) {
    // Sounds with a voice are left out here, or the candidates among them would count twice.
    if (runtime.voices.has(item.id)) continue
    const sound = { start: item.timelineStartTicks, end: soundEndOf(item) }
    bytes += bytesPerSecondOf(runtime, item) * overlapSeconds(step, sound)
  }
  return bytes
}

const traceOverBudget = (
  runtime: AudioRuntime,
  { voiceIndex }: AudioVoice,
  requiredBytes: number,
): void => {
  // Reported once, until feedVoices finds that the held bytes fit the budget again.
  if (runtime.isOverBudget) return
  runtime.isOverBudget = true
  const { cpu, device } = getDeviceBudgets()
  audioTrace.PCM_BUDGET_MINIMUM({
    playback: runtime.id,
    voiceIndex,
    requiredBytes,
    budgetBytes: cpu.audioPcm,
    overBytes: requiredBytes - cpu.audioPcm,
    deviceClass: device.class,
  })
}

export const feedVoices = (runtime: AudioRuntime, ticks: Tick): void => {
  const budget = getDeviceBudgets().cpu.audioPcm
  const candidates = candidatesOf(runtime)
  let held = 0
  for (const voice of runtime.voices.values()) held += voiceMemoryBytes(voice)
  if (held <= budget) runtime.isOverBudget = false
  let isBudgetSpent = false
  for (const candidate of candidates) {
    const { voice, bytesPerSecond, start } = candidate
    // What is being fetched must be asked for at every update, or its read is withdrawn.
    const isBusy = voice.pendingDecode || (voice.pendingDsp && !voice.sampleDemand)
    if (isBusy) continue
    if (!voice.sampleDemand) {
      const packets = nextPacketsOf(voice)
      const end = timelineTicksOfPacket(voice, packets.end) ?? candidate.end
      const step = { start, end }
      const cost = (bytesPerSecond * Math.max(0, end - start)) / TICKS_PER_SECOND
      const others = bytesBeside(runtime, candidate, candidates, step)
      const isTooMuch = held + others + cost > budget
      const canWait = coversLead(runtime, voice, ticks)
      // With a budget of 100, 80 held and 10 for others, a cost of 20 is too much. From then on
      // later candidates that can wait get no new demand, even small ones, so they do not overtake
      // earlier sound. A voice whose lead is not covered is fed even beyond the budget.
      isBudgetSpent ||= isTooMuch && canWait
      if (isBudgetSpent && canWait) continue
      if (isTooMuch) traceOverBudget(runtime, voice, held + others + cost)
      voice.sampleDemand = packets
      voice.stepBytes = cost
      // Counted before anything is decoded, so that the candidates after this one see the memory
      // as taken.
      held += cost
    }
    feedVoiceDecoder(runtime, voice, ticks)
  }
}

/** While paused, voices keep fetching what they will need first. */
export const prefetchVoices = (runtime: AudioRuntime, ticks: Tick): void => {
  const now = runtime.output.now()
  for (const voice of runtime.voices.values()) {
    const { sampleDemand, item } = voice
    if (!sampleDemand || !coversLead(runtime, voice, ticks)) continue
    const playsAt = timelineTicksOfPacket(voice, sampleDemand.start) ?? ticks
    // A packet that plays two seconds after the position is due 2000 ms from now; one at or before
    // the position is due at once.
    const due = now + Math.max(0, ((playsAt - ticks) / TICKS_PER_SECOND) * 1000)
    item.source.requestSamples(runtime.reads, sampleDemand.start, sampleDemand.end, now, due)
  }
}
