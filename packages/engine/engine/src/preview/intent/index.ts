/** What is asked of a preview and what it shows. Light: it loads nothing that draws. */

export { createPreviewIntentStore, IDLE_PLAYBACK_STATE } from './intent-store.ts'
export type { PlaybackState, PreviewIntentStore } from './intent-store.ts'
export {
  isPreviewInterruption,
  PreviewDisposedError,
  SupersededIntentError,
} from './interruptions.ts'
export { describeIssues } from './playback-intent.ts'
export type {
  PictureResult,
  PlaybackIntent,
  PlaybackResult,
  PlaybackStatus,
  PreviewIssue,
  PreviewPassResult,
} from './playback-intent.ts'
