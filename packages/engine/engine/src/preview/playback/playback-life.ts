import {
  createAudioRuntime,
  disposeAudioRuntime,
  resumeAudioOutput,
  updateAudioRuntime,
} from '../../audio/index.ts'
import type { CompositionSnapshot } from '../../planning/index.ts'
import { audioPlanOf, checkPreviewRuntime, missingMediaUsesOf } from '../runtime/index.ts'
import type { PreviewPlayback, PreviewRuntime } from '../runtime/index.ts'
import { traceTransport } from './apply-intent.ts'
import { audioPositionOf, moveAudioPosition, playbackClockTicks, stopClock } from './clock.ts'
import { clearGrace, forgetOutputWait } from './playback-update.ts'

const SAMPLE_RATE = 48_000

export const checkPlayback = (runtime: PreviewRuntime, playback: PreviewPlayback): void => {
  checkPreviewRuntime(runtime)
  if (playback.owner !== runtime) throw new Error(`Playback ${playback.id} is another runtime's`)
  if (playback.disposed) throw new Error(`Playback ${playback.id} is disposed`)
}

export const createPlayback = (runtime: PreviewRuntime, id: string): PreviewPlayback => {
  checkPreviewRuntime(runtime)
  if (runtime.playbacks.has(id)) throw new Error(`Playback ${id} already exists`)
  const playback: PreviewPlayback = {
    id,
    owner: runtime,
    presentRefreshes: runtime.host.presentRefreshes,
    disposed: false,
    active: false,
    lastUpdatedPassNumber: -1,
    status: 'paused',
    playheadTicks: 0,
    ended: false,
    continuityGeneration: 0,
    clock: 'stopped',
    clockAnchorTicks: 0,
    clockAnchorMs: 0,
    clockCorrecting: false,
    audioPositionTicks: 0,
    audioPositionGeneration: 0,
    resetContinuityAfterPresent: false,
    errors: new Map(),
  }
  runtime.playbacks.set(id, playback)
  return playback
}

export const stopPlayback = (playback: PreviewPlayback, now: number): void => {
  if (playback.active) traceTransport(playback, 'stop', false)
  playback.playheadTicks = playbackClockTicks(playback, now)
  playback.status = 'paused'
  playback.active = playback.ended = playback.resetContinuityAfterPresent = false
  playback.appliedIntent = playback.bufferHold = playback.stall = undefined
  playback.continuityGeneration += 1
  forgetOutputWait(playback)
  clearGrace(playback)
  stopClock(playback)
  moveAudioPosition(playback)
  const { audio, audioPlan: plan } = playback
  if (!audio || !plan) return
  updateAudioRuntime(audio, { plan, mode: 'paused', position: audioPositionOf(playback) })
}

export const disposePlayback = (runtime: PreviewRuntime, playback: PreviewPlayback): void => {
  checkPlayback(runtime, playback)
  if (runtime.pass?.number === playback.lastUpdatedPassNumber) {
    throw new Error(`Playback ${playback.id} was updated in this pass: dispose it after the pass`)
  }
  stopPlayback(playback, runtime.lastNow)
  if (playback.audio) disposeAudioRuntime(playback.audio)
  playback.disposed = true
  runtime.playbacks.delete(playback.id)
}

/** Unlocks sound; the platform allows that only in answer to the user. */
export const preparePlaybackAudio = async (
  runtime: PreviewRuntime,
  playback: PreviewPlayback,
  snapshot: CompositionSnapshot,
): Promise<void> => {
  checkPlayback(runtime, playback)
  missingMediaUsesOf(snapshot)
  if (audioPlanOf(snapshot).items.length === 0) return
  playback.audio ??= createAudioRuntime({
    id: playback.id,
    output: runtime.host.audioOutput({ sampleRate: SAMPLE_RATE }),
  })
  await resumeAudioOutput(playback.audio)
}

export const playbackAudioOutput = (runtime: PreviewRuntime, playback: PreviewPlayback) => {
  checkPlayback(runtime, playback)
  const output = playback.audio?.output
  return output && { ...output.outputTimestamp(), sampleRate: output.sampleRate }
}
