export { customDataEntries, customDataValue, isCompanionClip } from './custom-data.ts'
export type {
  LegacyAnimationController,
  LegacyGenericAnimation,
  LegacyPropertyAnimator,
  LegacyPropertyTrack,
} from './records/animation.ts'
export type {
  LegacyCaptionConfig,
  LegacyCaptionPresetConfig,
  LegacySubtitleWord,
  LegacySubtitles,
  LegacySubtitlesManager,
} from './records/captions.ts'
export type {
  LegacyAudioFields,
  LegacyClip,
  LegacyClipStyle,
  LegacyCustomData,
  LegacyGroupFields,
} from './records/clips.ts'
export type {
  LegacyLayer,
  LegacyLibrary,
  LegacyMediaEntry,
  LegacyProjectDocument,
  LegacyTimeline,
} from './records/document.ts'
export type {
  LegacyEffect,
  LegacyEffectData,
  LegacyFilter,
  LegacyFilterData,
  LegacySceneClipEffect,
  LegacyTransition,
  LegacyTransitionData,
  LegacyTransitionInstance,
  LegacyUniformMap,
} from './records/effects.ts'
export type { LegacyClipMask, LegacyColorReference, LegacyFrameStyle } from './records/graphics.ts'
export type {
  LegacyBackgroundSpec,
  LegacyLayoutGroup,
  LegacyLayoutLink,
  LegacyPalette,
} from './records/scenes.ts'
export type {
  LegacyRangeSelector,
  LegacySpacingAnimation,
  LegacyTextAnimator,
  LegacyTextClipAnimation,
  LegacyWigglySelector,
} from './records/text-clips.ts'
export type {
  LegacyClipTextStyle,
  LegacyGradient,
  LegacyRunStyle,
  LegacyTextBackground,
  LegacyTextStyle,
} from './records/text-styles.ts'
export { templateReferenceFields } from './records/templates.ts'
export type { ShapeDescriptor, ShapeMembers } from './shape.ts'
export {
  elementsOf,
  isFiniteNumber,
  isNonEmptyText,
  memberOf,
  savedValuesEqual,
  storedClipsOf,
  storedMediaOf,
  type StoredRecord,
} from './stored-values.ts'
export {
  acceptedMembersOf,
  clipOwnerOf,
  clipStyleShapeOf,
  documentOwner,
  layerOwner,
  libraryOwner,
  mediaOwner,
  type Owner,
  timelineOwner,
} from './owners.ts'
export { sourcePolicyRegistry } from './policies/registry.ts'
export type { PolicyRegistry } from './policies/source-policy.ts'
export { DEFAULT_M3U8_RESOLUTION } from './records/settings.ts'
export { HighlightEditsShape } from './records/highlight-edits.ts'
