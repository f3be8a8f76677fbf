/** From a project and a time to a picture: the plan, its sources, its drawing; and the sound. */

export { drawFramePlan } from './drawing/index.ts'
export {
  checkProjectMedia,
  createFramePlanner,
  evaluateClipPose,
  planCaptionItems,
  planFrame,
  renderScaleOf,
  textLayoutInput,
} from './plans/index.ts'
export type {
  ClipPose,
  CompositionSnapshot,
  FramePlan,
  FramePlanner,
  MeasureText,
  MediaMap,
  Placement,
  PlanBackdrop,
  PlanItem,
  PlannedAdjustment,
  PlannedCaption,
  PlannedCaptions,
  PlannedClip,
  PlannedGroup,
  PlannedTransition,
  PlanShaders,
  SourceDemand,
  TextLayoutInput,
  VideoDemand,
} from './plans/index.ts'
export { planAudio } from './sound/index.ts'
export {
  beginSourcesPass,
  createSourceStore,
  DEFAULT_COPY_SETTING,
  describeSourceWait,
  disposeSources,
  endSourcesPass,
  nearestReadySource,
  prepareSource,
  registerLookahead,
  resetVideoSources,
  resolveVisualSource,
  waitForSources,
} from './sources/index.ts'
export type {
  CopySetting,
  PictureSource,
  SourceAhead,
  SourceDue,
  SourceIssue,
  SourceStore,
  VisualSource,
} from './sources/index.ts'
