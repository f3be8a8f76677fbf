/*
 * Keeps sound and playhead together. `stepAudio` chooses whether sound should play, be held or
 * pause, updates the audio runtime with that and passes the result to `followSound`. There the
 * playhead either follows the audio clock or stands still and buffers. A start counts only once
 * the sound is heard at the playhead, so the picture does not run ahead of the output's latency.
 * What the sound waits for is written into the shared `wait` as text.
 */
import { ticksToSeconds } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { outputLatencyAt, updateAudioRuntime } from '../../audio/index.ts'
import type { AudioDemand, AudioRuntime, AudioRuntimeStatus } from '../../audio/index.ts'
import { audioPlanOf, isFrameReady, raiseIssue, transportTrace } from '../runtime/index.ts'
import type { PlaybackWait, PreviewPlayback } from '../runtime/index.ts'
import { clampTicks } from './cadence.ts'
import { audioPositionOf, heardTicksAt, presentTimeOf, stopClock } from './clock.ts'
import { BUFFERING_GRACE_MS, isGraceOver, markPlaying, reportBufferHold } from './holds.ts'
import { followClock, forgetOutputWait } from './playback-update.ts'
import type { PlaybackUpdate } from './playback-update.ts'

type AudioStep = PlaybackUpdate & {
  audio: AudioRuntime
  mode: AudioDemand['mode']
  sound: AudioRuntimeStatus
  wait: PlaybackWait
}

const secondsText = ({ playheadTicks }: PreviewPlayback): string =>
  `${ticksToSeconds(playheadTicks).toFixed(3)} s`

const loadText = ({ audio, sound }: AudioStep): string =>
  `${audio.voices.size} voices; ${audio.reads.pendingRequests} reads pending` +
  (sound.error ? `; error: ${sound.error.message}` : '')

const notReadyText = (step: AudioStep): string => {
  const { playback, mode, sound, audio } = step
  const output = `output ${audio.output.state}`
  if (playback.restartingOutput) {
    return `audio not heard past ${secondsText(playback)}; ${output}, restarting`
  }
  const { ready, error } = audio.worklet
  const unready = error ? `failed: ${error.message}` : 'loading'
  const worklet = `worklet ${ready ? 'ready' : unready}`
  return `audio ${mode} wanted, ${sound.state}; ${output}; ${worklet}; ${loadText(step)}`
}

/** An output that has fallen silent often comes back after being suspended and resumed. */
const restartOutput = ({ playback, audio, now }: AudioStep, since: number, atStart: 0 | 1) => {
  // Has three states: undefined when no restart was tried, true while one is under way, false once
  // it is done. True makes `audioModeOf` hold the sound, and `stepAudio` sets false when the
  // output has settled.
  playback.restartingOutput = true
  playback.outputWaitSince = since
  transportTrace.OUTPUT_RESTART({
    playback: playback.id,
    atStart,
    notHeardMs: Math.round(now - since),
    latencyMs: Math.round(outputLatencyAt(audio, now) * 1000),
    reportedLatencyMs: Math.round(audio.output.outputTimestamp().latency * 1000),
  })
}

const playOnAudioClock = (step: AudioStep): void => {
  const { playback, sound, wait, now } = step
  // The grace period is shared with the frame: it starts when the sound has no continuation
  // scheduled, and ends only if the sound is continuous and the frame is ready too.
  if (!sound.continuous) playback.graceStartedAt ??= now
  else if (isFrameReady(wait)) playback.graceStartedAt = undefined
  playback.clock = 'audio'
  followClock(step)
  playback.stoodStillAt = undefined
  forgetOutputWait(playback)
  markPlaying(step)
  // Without a clock reading the lag is minus infinity, which cannot trigger a restart.
  const lagMs = presentTimeOf(playback, now) - (playback.clockAt ?? Infinity)
  if (playback.clockCorrecting && lagMs >= BUFFERING_GRACE_MS) restartOutput(step, now - lagMs, 0)
  // Continuous sound has nothing to wait for, so `wait.audio` stays unset.
  if (sound.continuous) return
  wait.audio = `audio playing, its continuation not scheduled; ${loadText(step)}`
  if (isGraceOver(step)) reportBufferHold(step, wait)
}

const waitForOutput = (step: AudioStep, heard: Tick | undefined): void => {
  const { playback, audio, now } = step
  const since = (playback.outputWaitSince ??= now)
  // Reported latency is no fault of the output and is left out: 900 ms of waiting at 0.2 s latency
  // is 700 ms overdue.
  const overdueMs = now - since - outputLatencyAt(audio, now) * 1000
  // One restart at most until the output wait is forgotten, so a silent output is not restarted
  // over and over.
  if (playback.restartingOutput === undefined && overdueMs >= BUFFERING_GRACE_MS) {
    restartOutput(step, since, 1)
  }
  step.wait.audio =
    `audio playing, not heard yet past ${secondsText(playback)}; output ${audio.output.state}` +
    (heard === undefined ? ', no timestamp' : '') +
    (playback.restartingOutput === false ? ', restarted' : '')
}

/** Answers whether sound plays that is not heard yet. */
const followSound = (step: AudioStep): boolean => {
  const { playback, grid, mode, sound, wait, now } = step
  const isReady = mode === 'playing' && sound.ready
  const wasPlaying = playback.status === 'playing'
  if (!isReady && wasPlaying) playback.stoodStillAt = now
  const heard = isReady && !wasPlaying ? heardTicksAt(playback, now) : undefined
  // Running playback goes on while the sound is ready. A start has to wait until the heard time
  // reaches the playhead, and a missing timestamp counts as not reached.
  if (isReady && (wasPlaying || (heard ?? -Infinity) >= playback.playheadTicks)) {
    playOnAudioClock(step)
    return false
  }
  const reached = heard ?? heardTicksAt(playback, now) ?? 0
  // Sound may have been heard beyond the playhead before it stopped. The playhead catches up with
  // it, within the project, but does not move back.
  if (reached > playback.playheadTicks) playback.playheadTicks = clampTicks(grid, reached)
  playback.status = 'buffering'
  stopClock(playback)
  playback.graceStartedAt ??= now
  if (isReady) waitForOutput(step, heard)
  else {
    // Time spent getting ready is not the output's silence, so the wait starts afresh unless a
    // restart is being tracked.
    if (playback.restartingOutput === undefined) playback.outputWaitSince = undefined
    wait.audio = notReadyText(step)
  }
  // A playback that stopped in this very pass is not reported yet, unless its grace is over; from
  // the next pass on it is.
  if ((playback.stoodStillAt ?? now) < now || isGraceOver(step)) reportBufferHold(step, wait)
  return isReady
}

const audioModeOf = (playback: PreviewPlayback, wait: PlaybackWait): AudioDemand['mode'] => {
  // A missing frame holds the sound only while buffering. Once playing, sound runs on without it.
  const waitsForFrame = !isFrameReady(wait) && playback.status === 'buffering'
  return waitsForFrame || playback.restartingOutput ? 'held' : 'playing'
}

/**
 * Keeps the sound in step; `wait` is that of the frame, absent when playing is not wanted.
 * Answers whether sound plays that is not heard yet.
 */
export const stepAudio = (update: PlaybackUpdate, wait: PlaybackWait | undefined): boolean => {
  const { playback, errors } = update
  const { audio } = playback
  const plan = audioPlanOf(update.snapshot)
  const wantsSound = wait !== undefined && plan.items.length > 0
  if (!audio) {
    if (wantsSound) wait.audio = 'audio not unlocked'
    return false
  }
  // The audio runtime is updated even when no sound is wanted, since that is how it learns to
  // pause.
  const mode = wantsSound ? audioModeOf(playback, wait) : 'paused'
  const sound = updateAudioRuntime(audio, { plan, mode, position: audioPositionOf(playback) })
  const { error: cause, retryable = true } = sound
  const isSettled = cause !== undefined || (sound.ready && audio.output.state === 'suspended')
  // `mode` was chosen above, so this pass still holds the sound; the next one can play again.
  if (playback.restartingOutput && mode === 'held' && isSettled) playback.restartingOutput = false
  if (cause) {
    const issue = { code: 'audio-playback', message: cause.message, cause, retryable }
    errors.push(raiseIssue(playback.errors, 'audio', cause, () => issue))
  }
  return wantsSound && followSound({ ...update, audio, mode, sound, wait })
}
