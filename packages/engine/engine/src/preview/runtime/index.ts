/** The state that a preview's pictures and playbacks share, and the explaining of their waits. */

export {
  assetIdOf,
  describeWait,
  frameWaitOf,
  holdAttribution,
  isFrameReady,
  waitForOnly,
} from './frame-wait.ts'
export type { PlaybackWait, WaitingSource } from './frame-wait.ts'
export { raiseIssue } from './issue-memo.ts'
export { describeMainThreadStall, NO_STALL_CAUSE, notePassStart } from './main-thread.ts'
export type {
  PictureOutput,
  PictureRequest,
  PlanningBasis,
  PreviewImage,
  PreviewPicture,
  QueuedPresent,
  ShownImage,
  StillCache,
  StillEntry,
} from './picture-state.ts'
export type { Cadence, PreviewPlayback } from './playback-state.ts'
export { checkPreviewRuntime, createPreviewRuntime, requirePass } from './preview-runtime.ts'
export type { PreviewPass, PreviewRuntime, PreviewRuntimeOptions } from './preview-runtime.ts'
export { drawTrace, transportTrace } from './preview-trace.ts'
export { audioPlanOf, missingMediaUsesOf, videoLayoutFingerprint } from './snapshot-facts.ts'
export { sourceProgress } from './source-progress.ts'
