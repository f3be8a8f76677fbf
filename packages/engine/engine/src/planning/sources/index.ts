/** Makes the sources that a plan demands ready to draw, and those of coming plans ahead of time. */

export { DEFAULT_COPY_SETTING } from './copy-sizes.ts'
export { registerLookahead } from './lookahead.ts'
export {
  describeSourceWait,
  nearestReadySource,
  prepareSource,
  resolveVisualSource,
} from './resolve-source.ts'
export {
  beginSourcesPass,
  createSourceStore,
  disposeSources,
  endSourcesPass,
  forgetPassedFrames,
  forgetSourceFailures,
  resetVideoSources,
  restVideoSources,
} from './source-passes.ts'
export type { SourceAhead, SourceStore } from './source-store.ts'
export type {
  PictureSource,
  SourceIssue,
  SourceMap,
  TextSource,
  VisualSource,
} from './visual-source.ts'
export { waitForSources } from './wait-for-sources.ts'
