export { composeEdits } from './compose-edits.ts'
export { findClipOnLayers, findItemForEdit } from './find-item.ts'
export { dropEmptyLayers, layerAcceptsItem, type LayerRole, layerRole } from './layer-roles.ts'
export { mapClipsDeep, mapLayers, replaceClip, updateClip, withNewIds } from './map-items.ts'
export { insertItemOnLayer, placeItem } from './place-item.ts'
export type { DroppedTransition, EditResult, ItemPlacement, ProjectEdit } from './project-edit.ts'
export { removeItem, removeItems, removeMediaClips } from './remove-items.ts'
export { shiftAfterEdit } from './shift-after-edit.ts'
export { setItemSpeed } from './item-speed.ts'
export { moveItemStart, moveItemToRow } from './move-item.ts'
export { removeClipTransition, setTransition } from './clip-transitions.ts'
export { splitItem } from './split-item.ts'
export {
  type ItemEdge,
  type MediaDurationLookup,
  trimItem,
  type TrimLimits,
  trimLimits,
} from './trim-item.ts'
