/*
 * Runs decoded sound through the voice's DSP and posts the result to the audio thread as chunks
 * that follow each other without a gap. One run at a time takes batches from the queue; pendingDsp
 * guards it, and calls that come meanwhile are remembered in dspAgain and made up for at its end.
 * The work is cut into short slices, so after each pause the voice is checked again before more is
 * posted.
 */
import { playedChannelsOf } from '../dsp/index.ts'
import type { Channels } from '../dsp/index.ts'
import { audioRuntimePosition } from '../runtime/audio-runtime.ts'
import type { AudioRuntime } from '../runtime/audio-runtime.ts'
import { audioTrace } from '../runtime/audio-trace.ts'
import type { AudioVoice } from './audio-voice.ts'
import { BATCH_FRAMES } from './decoded-sound.ts'
import { coversLead, endFrameOf, firstFrameOf, shortenVoice } from './voice-coverage.ts'
import { runVoiceDsp } from './voice-dsp.ts'
import { failAudioVoice, isCurrentVoice, markEnded, traceVoice } from './voice-life-cycle.ts'

/** Work between two pauses in which the page can do something else. */
const WORK_MS = 4

/** Silence costs nothing until it is handed over, so a long hole must not be all at once. */
const MOST_SECONDS_AHEAD = 60
const AHEAD_WAIT_MS = 250

const wait = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * At 48000 frames a second, a next frame of 3360000 lies at 70 seconds; with the clock at 5 the
 * limit is 65, so the voice has to wait. Before the first chunk the next frame is 0, which is not
 * far ahead.
 */
const isFarAhead = (
  { output: { currentTime, sampleRate } }: AudioRuntime,
  { nextScheduleFrame }: AudioVoice,
): boolean => nextScheduleFrame / sampleRate > currentTime + MOST_SECONDS_AHEAD

/** Lets the page do something else and, far ahead, waits until the sound is nearly needed. */
const pause = async (runtime: AudioRuntime, voice: AudioVoice): Promise<void> => {
  await wait(0)
  while (isCurrentVoice(runtime, voice) && isFarAhead(runtime, voice)) await wait(AHEAD_WAIT_MS)
}

/**
 * An ArrayBuffer carries no offset, so a view of only a part of its buffer is copied out. A view
 * that fills its buffer hands it over without a copy.
 */
const buffersOf = (channels: Channels): ArrayBuffer[] =>
  channels.map(({ buffer, byteOffset, byteLength }) =>
    byteLength === buffer.byteLength ? buffer : buffer.slice(byteOffset, byteOffset + byteLength),
  )

const traceLateStart = (runtime: AudioRuntime, voice: AudioVoice, frameCount: number): void => {
  const { nextScheduleFrame: expectedFrame, voiceIndex } = voice
  const startFrame = Math.ceil(runtime.output.currentTime * runtime.output.sampleRate)
  if (runtime.state !== 'playing' || expectedFrame >= startFrame) return
  // A chunk expected at frame 1000 when the clock is at 1300 loses 300 frames, or all of them if
  // it has only 128.
  const skipped = Math.min(frameCount, startFrame - expectedFrame)
  audioTrace.SAMPLE_SKIP({ playback: runtime.id, voiceIndex, expectedFrame, startFrame, skipped })
}

/** Hands sound over to the audio thread, right after what it got before. */
const postVoiceChunk = (runtime: AudioRuntime, voice: AudioVoice, channels: Channels): void => {
  const frameCount = channels[0]!.length
  const isFirst = voice.firstScheduledFrame === undefined
  if (isFirst) {
    // Only the first chunk takes its place from the timeline. Later ones start where the one
    // before ended, also after a rebase has shifted nextScheduleFrame.
    voice.firstScheduledFrame = firstFrameOf(runtime, voice)
    voice.nextScheduleFrame = voice.firstScheduledFrame
  } else {
    traceLateStart(runtime, voice, frameCount)
  }
  const startFrame = voice.nextScheduleFrame
  const isOwed = isFirst && runtime.state === 'playing'
  voice.output.post({
    type: 'chunk',
    startFrame,
    frameCount,
    channels: buffersOf(playedChannelsOf(channels)),
    ...(isOwed && { requiredEndFrame: endFrameOf(runtime, voice) }),
  })
  // The record of what the player was given is needed when the voice is rebased and when its
  // memory is counted.
  voice.playerChunks.push({ start: startFrame, end: startFrame + frameCount })
  voice.nextScheduleFrame += frameCount
  const { voiceIndex } = voice
  audioTrace.CHUNK_POST({ playback: runtime.id, voiceIndex, startFrame, frameCount })
  if (isFirst) traceVoice(runtime, voice, 'first_buffer')
}

/** False when the voice was replaced meanwhile. */
const processBatch = async (
  runtime: AudioRuntime,
  voice: AudioVoice,
  input: Channels,
  isFinal: boolean,
): Promise<boolean> => {
  let pausedAt = performance.now()
  for (const output of runVoiceDsp(voice.dsp, input, isFinal)) {
    if (output) postVoiceChunk(runtime, voice, output)
    // The DSP also yields without output, which gives this check a chance to run during long work.
    // The time is taken anew after a pause, so that waiting does not count as work.
    if (!isFarAhead(runtime, voice) && performance.now() - pausedAt < WORK_MS) continue
    await pause(runtime, voice)
    if (!isCurrentVoice(runtime, voice)) return false
    pausedAt = performance.now()
  }
  return true
}

const processQueue = async (
  runtime: AudioRuntime,
  voice: AudioVoice,
  isFlushing: boolean,
): Promise<void> => {
  let isGoing = true
  while (isGoing) {
    const input = voice.decoded.take(BATCH_FRAMES)
    // Only the batch that empties the queue in a flush is final. If the queue was empty from the
    // start, one batch without input still runs, to bring out what the resampler and stretcher
    // hold.
    const isFinal = isFlushing && voice.decoded.frames === 0
    if (!input && !isFinal) return
    voice.dspFrames = input?.[0]?.length ?? 0
    isGoing = (await processBatch(runtime, voice, input ?? [], isFinal)) && !isFinal
    voice.dspFrames = 0
  }
}

/** Processes what has been decoded, in batches unless the voice is about to run out. */
export const processVoiceAudio = (
  runtime: AudioRuntime,
  voice: AudioVoice,
  isFlushing: boolean,
): void => {
  if (voice.pendingDsp) {
    // A flush outranks a normal request: once 'forced' is noted, later calls cannot turn it back
    // into 'normal', and the end of the sound is not left unprocessed.
    if (isFlushing || !voice.dspAgain) voice.dspAgain = isFlushing ? 'forced' : 'normal'
    return
  }
  const position = audioRuntimePosition(runtime)
  const isUrgent = isFlushing || (runtime.initialized && !coversLead(runtime, voice, position))
  const isReady = voice.decoded.frames >= BATCH_FRAMES || (isUrgent && voice.decoded.frames > 0)
  if (!isReady && !isFlushing) return
  voice.pendingDsp = true
  const finish = (): void => {
    // This has to be cleared before the repeated call below, which would otherwise only note
    // itself in dspAgain and return.
    voice.pendingDsp = false
    const again = voice.dspAgain
    voice.dspAgain = undefined
    if (!isCurrentVoice(runtime, voice)) return
    if (again) processVoiceAudio(runtime, voice, again === 'forced')
    runtime.requestUpdate()
  }
  processQueue(runtime, voice, isFlushing).then(finish, (error: unknown) => {
    // The DSP cannot go on after an error, so no repeat is wanted. What was posted still counts:
    // with 4800 of 48000 frames handed over, the span shrinks to 4800 and nobody waits for the
    // rest.
    voice.dspAgain = undefined
    if (isCurrentVoice(runtime, voice)) {
      const isHeard = voice.firstScheduledFrame !== undefined
      const posted = isHeard ? voice.nextScheduleFrame - firstFrameOf(runtime, voice) : 0
      shortenVoice(runtime, voice, posted)
      markEnded(runtime, voice)
      failAudioVoice(runtime, voice, error instanceof Error ? error : new Error(String(error)))
    }
    finish()
  })
}
