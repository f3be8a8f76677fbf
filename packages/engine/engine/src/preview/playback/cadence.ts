/*
 * Turns the uneven playhead into steady frame times for display. While playing, `paceTarget`
 * advances a cadence by whole display refreshes, pulls it gently towards the playhead, shifts it
 * away from frame boundaries and then snaps it to the frame grid. The cadence lives on the
 * playback, is dropped when playing stops and starts anew when the audio position generation
 * changes.
 */
import type { Tick } from '@kavrix/editor-document'

import type { Cadence, PreviewPlayback } from '../runtime/index.ts'
import { DEFAULT_REFRESH_MS, TICKS_PER_MS } from './clock.ts'

const CADENCE_RESYNC_MS = 40
const SMOOTHING = 16

export type FrameGrid = { durationTicks: Tick; frameTicks: Tick }

export const clampTicks = ({ durationTicks }: FrameGrid, ticks: Tick): Tick =>
  Math.min(Math.max(0, ticks), durationTicks)

export const frameStartOf = ({ frameTicks }: FrameGrid, ticks: Tick): Tick =>
  Math.floor(ticks / frameTicks) * frameTicks

/** The end of the project shows its last frame. */
const shownAt = ({ durationTicks, frameTicks }: FrameGrid, ticks: Tick): Tick =>
  ticks < durationTicks
    ? ticks
    : Math.max(0, (Math.ceil(durationTicks / frameTicks) - 1) * frameTicks)

const advance = (cadence: Cadence, playheadTicks: Tick, now: number): void => {
  const elapsed = now - cadence.at
  // A second call at the same time changes nothing.
  if (elapsed <= 0) return
  // A much shorter interval is believed at once, a similar one is averaged in, and a long one is
  // taken as missed refreshes and ignored. From 16 ms, an interval of 8 gives 8, 20 gives 16.25
  // and 40 leaves 16.
  if (elapsed < 0.75 * cadence.refreshMs) cadence.refreshMs = elapsed
  else if (elapsed < 1.5 * cadence.refreshMs) {
    cadence.refreshMs += (elapsed - cadence.refreshMs) / SMOOTHING
  }
  const refresh = cadence.refreshMs * TICKS_PER_MS
  const predicted = cadence.ticks + Math.max(1, Math.round(elapsed / cadence.refreshMs)) * refresh
  const drift = playheadTicks - predicted
  const isAstray = Math.abs(drift) > CADENCE_RESYNC_MS * TICKS_PER_MS
  // Drift is corrected by a sixteenth per pass, so 16 ms off moves it by 1 ms; beyond 40 ms it
  // jumps to the playhead.
  const ticks = isAstray ? playheadTicks : predicted + drift / SMOOTHING
  cadence.ticks = Math.min(ticks, playheadTicks + refresh)
  cadence.at = now
}

/** Next to a frame's boundary, jitter would choose now one frame and now the other. */
const avoidBoundaries = (cadence: Cadence, { frameTicks }: FrameGrid): void => {
  const refresh = cadence.refreshMs * TICKS_PER_MS
  const intoFrame = (cadence.ticks + cadence.phaseTicks) % frameTicks
  // With a refresh of 16 and frames of 32, a position 31 into the frame is within 2 of the
  // boundary; the shift of 4 puts it 3 into the next.
  if (Math.min(intoFrame, frameTicks - intoFrame) < refresh / 8) {
    cadence.phaseTicks = (cadence.phaseTicks + refresh / 4) % refresh
  }
}

/** The time to show in this pass; while playing it is on the frame grid and never goes back. */
export const paceTarget = (playback: PreviewPlayback, grid: FrameGrid, now: number): Tick => {
  const { playheadTicks, audioPositionGeneration } = playback
  if (playback.status !== 'playing') {
    playback.cadence = undefined
    return shownAt(grid, playheadTicks)
  }
  if (playback.cadence?.audioPositionGeneration !== audioPositionGeneration) {
    // `shownTicks` restarts at 0, otherwise a seek backwards would stay on the later frame.
    const start = { refreshMs: DEFAULT_REFRESH_MS, phaseTicks: 0, shownTicks: 0 }
    playback.cadence = { ticks: playheadTicks, at: now, ...start, audioPositionGeneration }
  }
  const { cadence } = playback
  advance(cadence, playheadTicks, now)
  avoidBoundaries(cadence, grid)
  const frame = clampTicks(grid, frameStartOf(grid, cadence.ticks + cadence.phaseTicks))
  // At the end the last frame start is used: a duration of 1050 with 100-tick frames shows 1000.
  cadence.shownTicks = Math.max(shownAt(grid, frame), cadence.shownTicks)
  return cadence.shownTicks
}
