import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { audibleTicksAt } from '../../audio/index.ts'
import { transportTrace } from '../runtime/index.ts'
import type { PreviewPlayback } from '../runtime/index.ts'

export const TICKS_PER_MS = TICKS_PER_SECOND / 1000
export const DEFAULT_REFRESH_MS = 1000 / 60

export const refreshMsOf = ({ cadence }: PreviewPlayback): number =>
  cadence?.refreshMs ?? DEFAULT_REFRESH_MS

/** When the frame that is drawn now will be seen. */
export const presentTimeOf = (playback: PreviewPlayback, now: number): number =>
  now + playback.presentRefreshes * refreshMsOf(playback)

export const heardTicksAt = (playback: PreviewPlayback, now: number): Tick | undefined => {
  const heard = playback.audio && audibleTicksAt(playback.audio, presentTimeOf(playback, now))
  return heard === undefined ? undefined : Math.round(heard)
}

/** The playhead never goes back: it waits for sound that is behind it. */
const audioClockTicks = (playback: PreviewPlayback, now: number): Tick => {
  const { playheadTicks, clockAt } = playback
  const at = presentTimeOf(playback, now)
  const heard = heardTicksAt(playback, now)
  if (heard !== undefined && heard >= playheadTicks) {
    playback.clockCorrecting = false
    playback.clockAt = at
    return heard
  }
  if (!playback.clockCorrecting && clockAt !== undefined && clockAt < at) {
    playback.clockCorrecting = true
    const correctionMs = heard === undefined ? -1 : (playheadTicks - heard) / TICKS_PER_MS
    transportTrace.CLOCK_CORRECTED({ playback: playback.id, correctionMs })
  }
  return playheadTicks
}

export const playbackClockTicks = (playback: PreviewPlayback, now: number): Tick => {
  if (playback.clock === 'audio') return audioClockTicks(playback, now)
  if (playback.clock === 'stopped') return playback.playheadTicks
  const elapsed = Math.round((now - playback.clockAnchorMs) * TICKS_PER_MS)
  return playback.clockAnchorTicks + Math.max(0, elapsed)
}

export const startPerformanceClock = (playback: PreviewPlayback, now: number): void => {
  playback.clock = 'performance'
  playback.clockAnchorTicks = playback.playheadTicks
  playback.clockAnchorMs = now
}

export const stopClock = (playback: PreviewPlayback): void => {
  playback.clock = 'stopped'
  playback.clockCorrecting = false
  playback.clockAt = undefined
}

/** The sound starts anew from the playhead. */
export const moveAudioPosition = (playback: PreviewPlayback): void => {
  playback.audioPositionTicks = playback.playheadTicks
  playback.audioPositionGeneration += 1
}

export const audioPositionOf = (playback: PreviewPlayback) => ({
  ticks: playback.audioPositionTicks,
  generation: playback.audioPositionGeneration,
})
