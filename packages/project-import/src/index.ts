export { convertCaptionAnimations, readSubtitleWords } from './captions/index.ts'
export { convertFrameClip } from './conversion/index.ts'
export { convertSceneEffect, convertTransitionShader } from './effects/index.ts'
export { CAPTION_ENTRY_NAMES, type LegacyTextAnimator } from './format/index.ts'
export { type ImportIssue, importIssueSeverity, type RatedImportIssue } from './issues/index.ts'
export {
  type ImportLoaders,
  type ImportResult,
  importStoredProject,
  importStoredProjectSync,
  type LoadedProject,
  loadSavedProject,
  type MediaRequest,
  type OpeningIssue,
  type SavedProjectLoaders,
} from './loading/index.ts'
export { applyLottieProperties } from './lottie/index.ts'
export { parsePaletteSlots } from './palette/index.ts'
