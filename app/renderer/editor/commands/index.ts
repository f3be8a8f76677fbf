export { copyItemAt, copySelection, duplicateSelection, pasteItems } from './copy-commands.ts'
export {
  canReplaceMedia,
  insertFramePlaceholder,
  insertMediaAtPlayhead,
  insertMediaOnMainRow,
  isMaskedPicture,
  openedMedia,
  replaceClipMedia,
} from './media-commands.ts'
export {
  draggedMediaKind,
  draggedMediaTicks,
  type MediaDragPayload,
  mediaDragType,
  readMediaDrop,
  writeMediaDrag,
} from './media-drag.ts'
export { mainRowOf, newRowAboveTop } from './placements.ts'
export { playheadTicks, seekToFrame, snapTicksToFrame } from './playhead.ts'
export {
  deleteSelection,
  moveSelectionLeft,
  selectAllItems,
  type SelectedEntry,
  selectedEntries,
  splitAtPlayhead,
} from './selection-commands.ts'
