/** From a project and a time to a picture: the plan, its sources, its drawing; and the sound. */

export { drawFramePlan } from './drawing/index.ts'
export { checkProjectMedia, createFramePlanner, planFrame, renderScaleOf } from './plans/index.ts'
export type {
  CompositionSnapshot,
  FramePlan,
  MeasureText,
  PlannedClip,
  PlannedGroup,
  SourceDemand,
  VideoDemand,
} from './plans/index.ts'
export { planAudio } from './plan-audio.ts'
export {
  beginSourcesPass,
  createSourceStore,
  DEFAULT_COPY_SETTING,
  describeSourceWait,
  disposeSources,
  endSourcesPass,
  forgetPassedFrames,
  forgetSourceFailures,
  nearestReadySource,
  prepareSource,
  registerLookahead,
  resetVideoSources,
  resolveVisualSource,
  restVideoSources,
  waitForSources,
} from './sources/index.ts'
export type {
  PictureSource,
  SourceAhead,
  SourceIssue,
  SourceStore,
  VisualSource,
} from './sources/index.ts'
