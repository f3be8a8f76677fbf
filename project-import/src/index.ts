export { convertCaptionAnimations, readSubtitleWords } from './captions/index.ts'
export { convertFrameClip, type FrameClipShape } from './conversion/index.ts'
export { convertSceneEffect, convertTransitionShader } from './effects/index.ts'
export {
  CAPTION_ENTRY_NAMES,
  type LegacyCaptionConfig,
  type LegacyClip,
  type LegacyProjectDocument,
  type LegacyTextAnimator,
} from './format/index.ts'
export {
  type ImportIssue,
  type ImportIssueSeverity,
  importIssueSeverity,
  type RatedImportIssue,
} from './issues/index.ts'
export {
  type ImportLoaders,
  type ImportMediaSource,
  type ImportResult,
  importStoredProject,
  importStoredProjectSync,
  type MediaRequest,
  type SyncImportResult,
} from './loading/index.ts'
export { applyLottieProperties, type LottiePropertiesResult } from './lottie/index.ts'
export { parsePaletteSlots } from './palette/index.ts'
