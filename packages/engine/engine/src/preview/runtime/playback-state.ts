import type { Tick } from '@kavrix/editor-document'

import type { AudioPlan, AudioRuntime } from '../../audio/index.ts'
import type { FramePlan } from '../../planning/index.ts'
import type { PlaybackIntent, PlaybackStatus } from '../intent/index.ts'
import type { IssueMemo } from './issue-memo.ts'

/** The playhead as the display's refreshes see it: even steps instead of the clock's jitter. */
export type Cadence = {
  ticks: Tick
  at: number
  refreshMs: number
  phaseTicks: Tick
  shownTicks: Tick
  audioPositionGeneration: number
}

/** The time-keeping half of a preview. Times other than ticks are on the monotonic clock. */
export type PreviewPlayback = {
  readonly id: string
  readonly owner: object
  readonly presentRefreshes: number
  disposed: boolean
  /** Updated since it was last stopped. */
  active: boolean
  lastUpdatedPassNumber: number

  status: PlaybackStatus
  playheadTicks: Tick
  ended: boolean
  appliedIntent?: PlaybackIntent
  /** Presents of one generation form one unbroken run. */
  continuityGeneration: number

  clock: 'stopped' | 'performance' | 'audio'
  clockAnchorTicks: Tick
  clockAnchorMs: number
  /** The audio clock is behind the playhead, which waits for it. */
  clockCorrecting: boolean
  /** When the audio clock last advanced. */
  clockAt?: number
  cadence?: Cadence

  audioPositionTicks: Tick
  audioPositionGeneration: number
  audio?: AudioRuntime
  audioPlan?: AudioPlan
  /** False once the restart is done. */
  restartingOutput?: boolean
  outputWaitSince?: number

  graceStartedAt?: number
  stoodStillAt?: number
  bufferHold?: { startedAt: number; atStart: boolean }
  resetContinuityAfterPresent: boolean
  lastPresent?: {
    plan: FramePlan
    perf: number
    continuityGeneration: number
    sourceSkipKey: string
  }
  stall?: { progress: string; since: number; reported: boolean }
  readonly errors: IssueMemo
}
