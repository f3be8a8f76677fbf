import type { CompositionSnapshot } from '../../planning/index.ts'
import type { PreviewIssue } from '../intent/index.ts'
import type { PreviewPlayback, PreviewRuntime } from '../runtime/index.ts'
import { clampTicks } from './cadence.ts'
import type { FrameGrid } from './cadence.ts'
import { playbackClockTicks } from './clock.ts'

/** What the steps of one update of a playback share. */
export type PlaybackUpdate = {
  runtime: PreviewRuntime
  playback: PreviewPlayback
  snapshot: CompositionSnapshot
  grid: FrameGrid
  now: number
  errors: PreviewIssue[]
}

export const followClock = ({ playback, grid, now }: PlaybackUpdate): void => {
  playback.playheadTicks = clampTicks(grid, playbackClockTicks(playback, now))
}

export const clearGrace = (playback: PreviewPlayback): void => {
  playback.graceStartedAt = playback.stoodStillAt = undefined
}

export const forgetOutputWait = (playback: PreviewPlayback): void => {
  playback.restartingOutput = playback.outputWaitSince = undefined
}
