export { copySelection, duplicateSelection, pasteItems } from './copy-commands.ts'
export {
  canReplaceMedia,
  insertFramePlaceholder,
  insertMediaAtPlayhead,
  insertMediaOnMainRow,
  insertMusicAtPlayhead,
  isMaskedPicture,
  replaceClipMedia,
} from './media-commands.ts'
export {
  draggedMediaKind,
  draggedMediaTicks,
  type MediaDragPayload,
  readMediaDrop,
  writeMediaDrag,
} from './media-drag.ts'
export { newRowAboveTop } from './placements.ts'
export {
  playheadTicks,
  playStretch,
  reachableTimeOf,
  seekToFrame,
  snapTicksToFrame,
} from './playhead.ts'
export {
  deleteSelection,
  moveSelectionLeft,
  selectAllItems,
  type SelectedEntry,
  splitAtPlayhead,
} from './selection-commands.ts'
