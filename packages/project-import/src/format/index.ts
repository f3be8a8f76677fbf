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
export { CAPTION_ENTRY_NAMES, CAPTION_LOOP_NAMES } from './records/captions.ts'
export type { LegacyClip } from './records/clips.ts'
export type { LegacyProjectDocument } from './records/document.ts'
export { HighlightEditsShape } from './records/highlight-edits.ts'
export { DEFAULT_M3U8_RESOLUTION } from './records/settings.ts'
export { templateReferenceFields } from './records/templates.ts'
export type { LegacyTextAnimator } from './records/text-clips.ts'
export type { ShapeDescriptor, ShapeMembers } from './shape.ts'
export { savedValuesEqual, storedClipsOf, storedMediaOf } from './stored-values.ts'
