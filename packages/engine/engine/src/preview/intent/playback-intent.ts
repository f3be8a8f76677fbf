import type { Tick } from '@kavrix/editor-document'

import type { SourceIssue } from '../../planning/index.ts'

/** What the user asked for. Two intents of one generation have the same ticks. */
export type PlaybackIntent = {
  readonly playing: boolean
  readonly position: { readonly ticks: Tick; readonly generation: number }
}

export type PlaybackStatus = 'paused' | 'buffering' | 'playing'

export type PreviewIssue = SourceIssue & { assetId?: string; itemId?: string }

export type PlaybackResult = {
  /** The time that the pictures of this pass show. */
  ticks: Tick
  playheadTicks: Tick
  status: PlaybackStatus
  ended: boolean
  /** Playing, but a frame is late or the sound ahead is thin. */
  catchingUp: boolean
  /** Sound plays but is not heard yet. */
  waitingForOutput: boolean
  errors: PreviewIssue[]
}

export type PictureResult = {
  /** The picture shows exactly the time that was asked for. */
  ready: boolean
  image?: { readonly compositionTimeTicks: Tick }
  errors: PreviewIssue[]
}

export type PreviewPassResult = {
  playback: PlaybackResult
  /** Absent while the preview has no canvas. */
  picture?: PictureResult
  errors: PreviewIssue[]
}

export const describeIssues = (issues: readonly PreviewIssue[]): string =>
  issues.map(({ code, message }) => `${code}: ${message}`).join('; ')
