/*
 * Produces the mix block by block: each unfinished entry that starts before the block's end is
 * first rendered up to that end, then mixed into a fresh output. An entry's voice carries its DSP,
 * its queue of decoded sound and its surplus output from one block to the next. Decoding happens
 * only when the voice has too little to go on. `plan.nextFrame` moves after mixing, so a failed or
 * cancelled block leaves the position where it was.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'

import { emptyChannels, joinChannels, mixChannels } from '../dsp/index.ts'
import type { Channels } from '../dsp/index.ts'
import { envelopeGainAt, hasFade } from '../plan/audio-plan.ts'
import { BATCH_FRAMES, createSoundQueue, endTicksOf } from '../voices/decoded-sound.ts'
import { createVoiceDsp, matchDecodedRate, runVoiceDsp } from '../voices/voice-dsp.ts'
import { closeStream, decodeStep } from './offline-stream.ts'
import type { StepOutcome } from './offline-stream.ts'
import type { OfflineAudioPlan, OfflineEntry, OfflineVoice } from './plan-offline-audio.ts'

export type RenderedBlock =
  | { channels: Channels; error?: undefined; cancelled?: undefined }
  | { error: Error; channels?: undefined; cancelled?: undefined }
  | { cancelled: true; channels?: undefined; error?: undefined }

const lengthOf = (channels: Channels): number => channels[0]!.length

const openVoice = ({ item, span, firstFrame }: OfflineEntry, sampleRate: number): OfflineVoice => {
  const channels = Math.max(1, item.source.channels)
  return {
    dsp: createVoiceDsp(item, span, sampleRate),
    queue: createSoundQueue(
      { fromTicks: span.startSourceTicks, toTicks: span.sourceMaxTicks },
      channels,
    ),
    fed: false,
    output: emptyChannels(channels, 0),
    outputStart: firstFrame,
  }
}

/** Gives an entry what its stream has decoded since; true when there was anything. */
const takeFromStream = (entry: OfflineEntry, voice: OfflineVoice): boolean => {
  const { stream, span, next } = entry
  // `taken` marks the last sound this voice queued, so a later call starts just behind it. A voice
  // without the mark starts at 0 and takes what an earlier entry left in the shared stream.
  const from = voice.taken ? stream.decoded.indexOf(voice.taken) + 1 : 0
  const fresh = stream.decoded.slice(from)
  for (const sound of fresh) {
    matchDecodedRate(voice.dsp, sound.sampleRate)
    voice.queue.add(sound)
    voice.taken = sound
    if (endTicksOf(sound) >= span.sourceMaxTicks) voice.fed = true
  }
  // Sound is kept from where the next entry starts reading, or dropped up to this span's end when
  // none follows. The `taken` sound stays in either case: without it `indexOf` would give -1 and
  // old sound would be queued twice.
  const neededFrom = next?.span.startSourceTicks ?? span.sourceMaxTicks
  stream.decoded = stream.decoded.filter(
    (sound) => endTicksOf(sound) > neededFrom || sound === voice.taken,
  )
  if (stream.ended) voice.fed = true
  return fresh.length > 0
}

/** Processes what waits, as far as the block needs it. */
const processVoice = (entry: OfflineEntry, voice: OfflineVoice, wantedEnd: number): void => {
  const reached = (): number => voice.outputStart + lengthOf(voice.output)
  const before = reached()
  while (reached() < wantedEnd) {
    const input = voice.queue.take(BATCH_FRAMES)
    // Read after `take`, so the batch that empties a fed queue is itself the final one. Without
    // input the DSP runs only to be flushed.
    const isFinal = voice.fed && voice.queue.frames === 0
    if (!input && !isFinal) return
    const pieces = [voice.output]
    for (const output of runVoiceDsp(voice.dsp, input ?? [], isFinal))
      if (output) pieces.push(output)
    voice.output = joinChannels(voice.output.length, pieces)
    if (isFinal) break
  }
  // A fed voice gets no more input, so a pass that adds nothing would repeat forever in
  // `renderEntry`. Throwing ends that loop.
  const isStuck = voice.fed && voice.queue.frames === 0 && reached() === before
  if (isStuck && reached() < Math.min(wantedEnd, entry.endFrame)) {
    throw new Error('Offline voice DSP ended before its lattice end')
  }
}

const renderEntry = async (
  entry: OfflineEntry,
  blockEnd: number,
  sampleRate: number,
  signal?: AbortSignal,
): Promise<StepOutcome> => {
  const voice = (entry.voice ??= openVoice(entry, sampleRate))
  const wantedEnd = Math.min(blockEnd, entry.endFrame)
  while (voice.outputStart + lengthOf(voice.output) < wantedEnd) {
    if (signal?.aborted) return { cancelled: true }
    const hasTaken = takeFromStream(entry, voice)
    if (hasTaken || voice.fed || voice.queue.frames > 0) {
      processVoice(entry, voice, wantedEnd)
      // A fed voice needs no further decoding; the loop either has enough now or flushes again.
      if (voice.fed) continue
    }
    if (hasTaken) continue
    const { error, cancelled } = await decodeStep(entry.stream, signal)
    if (error || cancelled) return { error, cancelled }
  }
  return {}
}

const gainsOf = (plan: OfflineAudioPlan, entry: OfflineEntry, from: number, to: number) => {
  const { item } = entry
  const gains = new Float32Array(to - from).fill(item.gain)
  if (!hasFade(item)) return gains
  const ticksPerFrame = TICKS_PER_SECOND / plan.sampleRate
  return gains.map((_, frame) =>
    envelopeGainAt(item, (plan.baseFrame + from + frame) * ticksPerFrame),
  )
}

const mixEntry = (plan: OfflineAudioPlan, entry: OfflineEntry, output: Channels): void => {
  const { voice } = entry
  if (!voice) return
  const from = Math.max(plan.nextFrame, entry.firstFrame)
  // With `nextFrame` 1000, a block of 500 and an entry from 1200 to 1400, this gives 1200 to 1400,
  // mixed in at offset 200. `outputStart` then becomes 1400 and the entry is done.
  const to = Math.min(plan.nextFrame + lengthOf(output), entry.endFrame)
  if (to > from) {
    const gains = gainsOf(plan, entry, from, to)
    mixChannels(output, from - plan.nextFrame, voice.output, from - voice.outputStart, gains)
    const used = to - voice.outputStart
    voice.output = voice.output.map((samples) => samples.slice(used))
    voice.outputStart = to
  }
  if (to < entry.endFrame) return
  entry.done = true
  entry.voice = undefined
  // A following entry still reads from this stream, so only the last one closes it.
  if (!entry.next) closeStream(entry.stream)
}

/** The next frames of the mix, as the preview would play them. */
export const renderVoicesOffline = async (
  plan: OfflineAudioPlan,
  frames: number,
  { signal }: { signal?: AbortSignal } = {},
): Promise<RenderedBlock> => {
  // The last block may be shorter: at frame 9600 of 10000, a request for 1024 gives 400.
  const blockEnd = Math.min(plan.frameCount, plan.nextFrame + frames)
  for (const entry of plan.starts) {
    if (entry.done || entry.firstFrame >= blockEnd) continue
    const { error, cancelled } = await renderEntry(entry, blockEnd, plan.sampleRate, signal)
    if (cancelled) return { cancelled }
    if (error) return { error }
  }
  const channels = emptyChannels(plan.channels, blockEnd - plan.nextFrame)
  for (const entry of plan.entries) if (!entry.done) mixEntry(plan, entry, channels)
  plan.nextFrame = blockEnd
  return { channels }
}

/** To be called when an export stops, however it stops. */
export const closeOfflineAudio = ({ entries }: OfflineAudioPlan): void => {
  // Entries can share a stream, so `closeStream` may reach one repeatedly, also after `mixEntry`
  // has closed it.
  for (const entry of entries) {
    entry.voice = undefined
    closeStream(entry.stream)
  }
}
