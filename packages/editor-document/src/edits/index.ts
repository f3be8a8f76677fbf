export {
  setCaptionWords,
  setClipBackdrop,
  setClipBlend,
  setClipCaptioned,
  setClipColourAdjustments,
  setClipEffects,
  setClipFraming,
  setClipFramingLayout,
  setClipLut,
  setClipOpacity,
  setClipSound,
  setEffectItemEffect,
  setLayoutCell,
  setLottieOverrides,
} from './clip-fields.ts'
export { withNearbyWords } from './timing/caption-span.ts'
export { removeClipTransition, setTransition } from './clip-transitions.ts'
export { clipInLookOf, joinedClip, looksAlike, partOfClip } from './timing/clip-parts.ts'
export { composeEdits } from './compose-edits.ts'
export { createMediaClip, defaultStillSeconds } from './create-media-clip.ts'
export { setItemText, setTextStyle, textClipById, type TextStyleChange } from './text/edit-text.ts'
export { findClipOnLayers, findItemForEdit } from './find-item.ts'
export { setItemSpeed } from './timing/item-speed.ts'
export { setItemTransform, type TransformFields } from './item-transform.ts'
export {
  dropEmptyLayers,
  layerAcceptsItem,
  type LayerRole,
  layerRole,
  mainLayerOf,
} from './layer-roles.ts'
export { moveLayoutBoundary } from './layout-boundary.ts'
export { replaceClip, updateClip, withNewIds } from './map-items.ts'
export { type FieldsOf, mergeFields } from './merge-fields.ts'
export { moveItemStart, moveItemToRow } from './timing/move-item.ts'
export { insertItemAnywhere, insertItemOnLayer, placeItem } from './timing/place-item.ts'
export type { DroppedTransition, EditResult, ItemPlacement, ProjectEdit } from './project-edit.ts'
export {
  setDisplay,
  setLayerMuted,
  setProjectCaptions,
  setTimelineBackdrop,
} from './project-fields.ts'
export {
  recolourClip,
  recolourProject,
  remapHexColors,
  remapLottiePalette,
  setGroupPalette,
} from './recolour.ts'
export { reconcileTransitions } from './reconcile-transitions.ts'
export { mediaClipIds, removeItem, removeItems, removeMediaClips } from './timing/remove-items.ts'
export { applyRowEffectToClip, minEffectWindowTicks } from './row-effect-to-clip.ts'
export { setClipMedia } from './set-clip-media.ts'
export { shiftAfterEdit } from './timing/shift-after-edit.ts'
export { shiftItems } from './timing/shift-items.ts'
export { splitItem } from './timing/split-item.ts'
export {
  animationSpanTicks,
  enabledAnimationsOfPhase,
  phaseAnimationLength,
  retimeTextAnimation,
  setTextAnimations,
  timedAnimationsOfPhase,
} from './text/text-animations.ts'
export {
  type ItemEdge,
  type MediaDurationLookup,
  trimItem,
  type TrimLimits,
  trimLimits,
} from './timing/trim-item.ts'
